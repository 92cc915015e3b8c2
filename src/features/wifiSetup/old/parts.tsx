import { Children, type ReactNode } from 'react';
import type { WifiCredentials } from '../../../platform/wifi';
import { Icon } from '../../../ui/icons/Icon';
import type { GuidedController } from './controller';
import styles from './guide.module.css';

/** What most pages of the guide are given. They close with true once the controller has the network. */
export interface GuidePageProps {
  credentials: WifiCredentials;
  controller: GuidedController;
  close: (isDone?: boolean) => void;
}

/** Each child is a numbered step. */
export function Steps({ children }: { children: ReactNode }) {
  return (
    <ol className={styles.steps}>
      {Children.map(children, (step) => (
        <li>{step}</li>
      ))}
    </ol>
  );
}

const picture = (name: string) => `assets/icons/wifi_setup_${name}.svg`;

/** How the set-up stands: the helper's face, and a sign beside it. */
export function Face({ sign }: { sign?: 'ok' | 'fail' | 'processing' }) {
  return (
    <div className={styles.face} data-sign={sign}>
      <Icon name={picture(sign === 'fail' ? 'sad' : 'happy')} size={96} />
      {sign && (
        <span className={styles.sign}>
          <Icon name={picture(sign)} size={40} />
        </span>
      )}
    </div>
  );
}

/** The seconds that are left, in large figures. */
export function Countdown({ before, seconds, after }: { before: string; seconds: number; after: string }) {
  return (
    <div className={styles.countdown} role="timer">
      <p>{before}</p>
      <p className={styles.seconds}>{seconds}</p>
      <p>{after}</p>
    </div>
  );
}
