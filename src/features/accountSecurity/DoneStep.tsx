import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import styles from './accountSecurity.module.css';

interface DoneStepProps {
  text: string;
  /** Why something failed after the change itself. */
  error?: string;
  onClose: () => void;
  id: string;
}

/** The last step of a form, which confirms the change. */
export function DoneStep({ text, error, onClose, id }: DoneStepProps) {
  return (
    <div className={styles.form}>
      <p data-testid={id}>{text}</p>
      {error && <p className={styles.refusal}>{error}</p>}
      <Button kind="plain" label={translate('Close')} onPress={onClose} />
    </div>
  );
}
