import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import styles from './dialogs.module.css';

export interface Action {
  id: string;
  label: string;
  isDefault?: boolean;
  isDestructive?: boolean;
  isDisabled?: boolean;
}

interface DialogActionsProps {
  actions: Action[];
  onChoose: (id: string) => void;
}

/** The buttons of an alert or action sheet: two side by side if the text size allows, others in a column. */
export function DialogActions({ actions, onChoose }: DialogActionsProps) {
  return (
    <div className={styles.actions} data-pair={actions.length === 2 || undefined}>
      {actions.map(({ id, label, isDefault, isDestructive, isDisabled = false }) => (
        <Button
          key={id}
          className={styles.action!}
          data-testid={id}
          data-default={isDefault || undefined}
          data-destructive={isDestructive || undefined}
          isDisabled={isDisabled}
          onPress={() => onChoose(id)}
        >
          {label}
        </Button>
      ))}
    </div>
  );
}

interface WordingProps {
  title?: string;
  text?: string;
  /** Paragraphs below the text. */
  children?: ReactNode;
}

export function Wording({ title, text, children }: WordingProps) {
  if (!title && !text) return null;
  return (
    <div className={styles.wording}>
      {title && <h2>{title}</h2>}
      {text && <p>{text}</p>}
      {children}
    </div>
  );
}
