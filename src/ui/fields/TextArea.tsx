import { useId } from 'react';
import styles from './TextField.module.css';

interface TextAreaProps {
  label: string;
  value: string;
  onChange: (text: string) => void;
  /** In characters; longer input is cut off. */
  maxLength?: number;
  isDisabled?: boolean;
  id?: string;
}

/** A field for several lines of text, which grows with its content. */
export function TextArea({ label, value, onChange, maxLength, isDisabled = false, id }: TextAreaProps) {
  const inputId = useId();
  return (
    <div className={styles.field} data-locked={isDisabled || undefined}>
      <label className={styles.label} htmlFor={inputId}>
        {label}
      </label>
      <div className={styles.frame}>
        <textarea
          id={inputId}
          className={`${styles.input} ${styles.area}`}
          value={value}
          onChange={(event) => onChange(event.target.value)}
          maxLength={maxLength}
          readOnly={isDisabled}
          rows={3}
          data-testid={id}
        />
      </div>
    </div>
  );
}
