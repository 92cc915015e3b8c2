import { failureText } from '../../core/api/errorTexts';
import type { LoginMessage } from '../../core/auth/loginFlow';
import styles from './signIn.module.css';

/** Says why nobody was let in. */
export function ErrorCard({ message }: { message: unknown }) {
  const { title, details } = message instanceof Error ? { title: failureText(message) } : (message as LoginMessage);
  return (
    <div className={styles.error} role="alert">
      <p>{title}</p>
      {details && <p>{details}</p>}
    </div>
  );
}
