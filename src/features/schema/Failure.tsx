import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import styles from './schema.module.css';
import { reasonText, type SchemaWork } from './schemaWork';

export const Failure = observer(function Failure({ work: { failure } }: { work: SchemaWork }) {
  if (failure === undefined) return null;
  return (
    <p className={styles.failure} role="alert" data-testid="schema.failure">
      {translate('Schema change failed', reasonText(failure))}
    </p>
  );
});
