import { type ReactNode, useState } from 'react';
import { failureText } from '../../core/api/errorTexts';
import { Button } from '../../ui/basics/Button';
import { useTaskRunner } from '../../ui/useTaskRunner';
import styles from './accountSecurity.module.css';

interface FormProps {
  submit: { label: string; id: string; kind?: 'danger' };
  isBusy: boolean;
  error?: string;
  /** Undefined until the fields can be sent. */
  onSubmit?: () => Promise<void>;
  children: ReactNode;
  /** Further buttons, below the main one. */
  otherButtons?: ReactNode;
}

/** A form with one button, which ignores presses while busy. */
export function Form({ submit, isBusy, error, onSubmit, children, otherButtons }: FormProps) {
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
      <Button {...submit} isSubmit isBusy={isBusy} isDisabled={!onSubmit} />
      {otherButtons}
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
