import { type ReactNode, useState } from 'react';
import { failureText } from '../../core/api/errorTexts';
import { Button, type ButtonProps } from '../../ui/basics/Button';
import { useTaskRunner } from '../../ui/useTaskRunner';
import styles from './accountSecurity.module.css';

interface FormProps {
  submit: Pick<ButtonProps, 'label' | 'id' | 'kind' | 'isDestructive'>;
  isBusy: boolean;
  error?: string;
  /** Undefined while the fields can't be sent. */
  onSubmit?: () => Promise<void>;
  /** Replaces the button once the form has done its work. */
  done?: string;
  children: ReactNode;
  /** What stands below the button. */
  below?: ReactNode;
}

/** A form with one button, which ignores presses while busy. */
export function Form({ submit, isBusy, error, onSubmit, done, children, below }: FormProps) {
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        event.preventDefault();
        if (isBusy || !onSubmit) return;
        (document.activeElement as HTMLElement | null)?.blur();
        void onSubmit();
      }}
    >
      {children}
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
      {done ? <p role="status">{done}</p> : <Button {...submit} isSubmit isBusy={isBusy} isDisabled={!onSubmit} />}
      {below}
    </form>
  );
}

/** Sends a form. `submitFields` resolves with a hint if the user has to correct something. */
export function useFormWork(name: string, submitFields: () => Promise<string | undefined>) {
  const [hint, setHint] = useState<string>();
  const { isBusy, error, run } = useTaskRunner(failureText, name);
  const submit = () =>
    run(async () => {
      setHint(undefined);
      setHint(await submitFields());
    });
  return { isBusy, error: error || hint, run: submit };
}
