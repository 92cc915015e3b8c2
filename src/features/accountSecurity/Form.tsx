import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { failureText } from '../../core/api/errorTexts';
import { Button } from '../../ui/basics/Button';
import styles from './accountSecurity.module.css';

interface FormProps {
  submitLabel: string;
  submitId: string;
  isDestructive?: boolean;
  /** Resolves with what the user has to mend, if there is anything. A failure is shown too. */
  onSubmit: () => Promise<string | undefined>;
  children: (isBusy: boolean) => ReactNode;
}

/** Fields above one button, which works once at a time. What was typed stays until the work is done. */
export const Form = observer(function Form(props: FormProps) {
  const { submitLabel, submitId, isDestructive, onSubmit, children } = props;
  const [{ isBusy, error }, setState] = useState<{ isBusy: boolean; error?: string }>({ isBusy: false });
  const submit = async () => {
    if (isBusy) return;
    (document.activeElement as HTMLElement | null)?.blur();
    setState({ isBusy: true });
    const problem = await onSubmit().catch(failureText);
    setState({ isBusy: false, error: problem });
  };
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        event.preventDefault();
        void submit();
      }}
    >
      {children(isBusy)}
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
      <Button kind={isDestructive ? 'danger' : 'main'} label={submitLabel} isSubmit isBusy={isBusy} id={submitId} />
    </form>
  );
});
