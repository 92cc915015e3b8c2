import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useFailureNotice } from '../../ui/useFailureNotice';
import styles from './schema.module.css';
import { reasonText, type SchemaWork } from './schemaWork';

export const Failure = observer(function Failure({ work }: { work: SchemaWork }) {
  const text = () =>
    work.failure === undefined ? undefined : translate('Schema change failed', reasonText(work.failure));
  useFailureNotice(() => work.isBusy, text);
  if (work.failure === undefined) return null;
  return (
    <p className={styles.failure} role="alert" data-testid="schema.failure">
      {text()}
    </p>
  );
});
