import { Children, type ReactNode } from 'react';
import type { WifiCredentials } from '../../../platform/wifi';
import { Icon } from '../../../ui/icons/Icon';
import type { GuidedController } from './controller';
import styles from './guide.module.css';

/** The props of most pages of the guide. The pages close with true once the controller has the network. */
export interface GuidePageProps {
  credentials: WifiCredentials;
  controller: GuidedController;
  close: (isDone?: boolean) => void;
}

/** A numbered list, with a step for each child. */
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

/** The state of the set-up, as a face with a sign beside it. */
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

export function Countdown({ before, seconds, after }: { before: string; seconds: number; after: string }) {
  return (
    <div className={styles.countdown} role="timer">
      <p>{before}</p>
      <p className={styles.seconds}>{seconds}</p>
      <p>{after}</p>
    </div>
  );
}
