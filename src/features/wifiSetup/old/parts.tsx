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

/** A text with a part in the accent colour, which stands between asterisks. */
export const MarkedText = ({ text }: { text: string }) => (
  <p className={styles.text}>{text.split('*').map((part, at) => (at % 2 ? <mark key={at}>{part}</mark> : part))}</p>
);

/** The phone's list of Wi-Fi networks, with the controller's own one chosen. */
export const NetworkPicture = ({ name }: { name: string }) => (
  <svg className={styles.networks} viewBox="0 0 300 126" aria-hidden>
    <rect x="1" y="1" width="298" height="124" rx="14" />
    <path d="M44 43h240M44 84h240" />
    <path d="M44 64h90M44 105h120" strokeWidth="8" />
    <path className={styles.chosen} d="M18 23l6 6 11-12" />
    <text x="44" y="28">
      {name}
    </text>
    {[22, 63, 104].map((y) => (
      <path key={y} d={`M262 ${y - 3}q10-9 20 0M266 ${y + 2}q6-5 12 0M272 ${y + 6}v1`} />
    ))}
  </svg>
);

export function Countdown({ before, seconds, after }: { before: string; seconds: number; after: string }) {
  return (
    <div className={styles.countdown} role="timer">
      <p>{before}</p>
      <p className={styles.seconds}>{seconds}</p>
      <p>{after}</p>
    </div>
  );
}
