import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { intoSight } from '../../ui/motion/intoSight';
import { useFailureNotice } from '../../ui/useFailureNotice';
import styles from './schema.module.css';
import { reasonText, type SchemaActions } from './schemaActions';

export const Failure = observer(function Failure({ actions }: { actions: SchemaActions }) {
  const text = () =>
    actions.failure === undefined ? undefined : translate('Schema change failed', reasonText(actions.failure));
  useFailureNotice(() => actions.isBusy, text);
  if (actions.failure === undefined) return null;
  return (
    <p className={styles.failure} role="alert" ref={intoSight} data-testid="schema.failure">
      {text()}
    </p>
  );
});
