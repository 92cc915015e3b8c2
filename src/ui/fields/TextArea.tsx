import { useId } from 'react';
import styles from './TextField.module.css';

interface TextAreaProps {
  label: string;
  placeholder?: string;
  value: string;
  onChange: (text: string) => void;
  /** In characters; longer input is cut off. */
  maxLength?: number;
  isDisabled?: boolean;
  /** As for a `TextField`. */
  look?: 'box' | 'row';
  id?: string;
}

/** A field for several lines of text, which grows with its content. */
export function TextArea(props: TextAreaProps) {
  const { label, placeholder, value, onChange, maxLength, isDisabled = false, look = 'box', id } = props;
  const inputId = useId();
  return (
    <div className={`${styles.field} ${styles[look]}`} data-locked={isDisabled || undefined}>
      <label className={styles.label} htmlFor={inputId}>
        {label}
      </label>
      <div className={styles.frame}>
        <textarea
          id={inputId}
          className={`${styles.input} ${styles.area}`}
          placeholder={placeholder}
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
