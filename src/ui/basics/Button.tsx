import { Button as Pressable } from 'react-aria-components/Button';
import { Icon } from '../icons/Icon';
import styles from './Button.module.css';
import { Spinner } from './Spinner';

export interface ButtonProps {
  label: string;
  /**
   * "main", "plain" and "danger" fill the available width; "text" is for bars and beside other buttons, "pill" for
   * cards; "round" shows only its icon.
   */
  kind?: 'main' | 'plain' | 'danger' | 'text' | 'pill' | 'round';
  icon?: string;
  /** Makes the text or icon red, for what can't be undone. A button of full width has the kind "danger" instead. */
  isDestructive?: boolean;
  /** Whether a toggle button is on. */
  isSelected?: boolean;
  isBusy?: boolean;
  isDisabled?: boolean;
  /** Without it only a submit button is enabled. */
  onPress?: () => void;
  isSubmit?: boolean;
  /** For a look of its own. */
  className?: string | undefined;
  id?: string;
}

export function Button(props: ButtonProps) {
  const { label, kind = 'main', icon, isDestructive, isSelected, isBusy, isDisabled, onPress, isSubmit } = props;
  const { className = '', id } = props;
  const isIconOnly = kind === 'round';
  return (
    <Pressable
      className={`${styles.button} ${styles[kind]} ${className}`}
      type={isSubmit ? 'submit' : 'button'}
      isPending={isBusy ?? false}
      isDisabled={isDisabled ?? !(onPress || isSubmit)}
      onPress={() => onPress?.()}
      data-destructive={isDestructive || undefined}
      aria-pressed={isSelected}
      aria-label={isIconOnly ? label : undefined}
      data-testid={id}
    >
      <span className={styles.content} title={isIconOnly ? label : undefined}>
        {icon && <Icon name={icon} size={isIconOnly ? 22 : 20} />}
        {!isIconOnly && <span className={styles.label}>{label}</span>}
      </span>
      {isBusy && (
        <span className={styles.progress}>
          <Spinner />
        </span>
      )}
    </Pressable>
  );
}
