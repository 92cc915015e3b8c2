import { type ReactNode, useState } from 'react';
import { tellFailure } from '../../controls/tellFailure';
import { failureText } from '../../core/api/errorTexts';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { useHolder } from '../../ui/navigation/page';
import styles from './accountSecurity.module.css';

interface FormProps {
  submit: { label: string; id: string; kind?: 'danger' };
  isBusy: boolean;
  error?: string;
  /** Missing as long as the fields hold nothing of use. */
  onSubmit?: () => Promise<void>;
  children: ReactNode;
  /** What else can be done. */
  others?: ReactNode;
}

/** Fields above one button, which works once at a time. */
export function Form({ submit, isBusy, error, onSubmit, children, others }: FormProps) {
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
      {others}
    </form>
  );
}

/**
 * A form's work, which resolves with what the user has to mend, if there is anything. A failure is told too: in the
 * form, or by a notice with the work's name once the form is left.
 */
export function useWork(name: string, work: () => Promise<string | undefined>) {
  const { notices } = useApp();
  const [state, setState] = useState<{ isBusy: boolean; error?: string }>({ isBusy: false });
  const form = useHolder(() => ({
    isLeft: false,
    close() {
      this.isLeft = true;
    },
  }));
  const run = async () => {
    setState({ isBusy: true });
    const error = await work().catch((failure) => {
      if (form.isLeft) tellFailure(notices, failure, name);
      return failureText(failure);
    });
    setState({ isBusy: false, error });
  };
  return { ...state, run };
}
