import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { LiveRegion } from '../../ui/basics/LiveRegion';
import { Spinner } from '../../ui/basics/Spinner';
import styles from './accessCode.module.css';
import { type CodeEntry, codeLength, type Stage } from './codeEntry';

const stages: Stage[] = ['old', 'new', 'again'];

/** The codes to be typed, side by side. Only the current one is visible. */
export const Stages = observer(function Stages({ entry }: { entry: CodeEntry }) {
  const currentIndex = stages.indexOf(entry.stage);
  const typedCount = entry.typedCodes[entry.stage].length;
  return (
    <div className={styles.strip}>
      {stages.map((stage, at) => (
        <div
          key={stage}
          className={styles.stage}
          style={{ '--away': at - currentIndex }}
          aria-hidden={at !== currentIndex}
        >
          <h1 role="status">{at === currentIndex && entry.title}</h1>
          {entry.isBusy ? <Spinner /> : <Dots entry={entry} stage={stage} />}
        </div>
      ))}
      <LiveRegion>{typedCount > 0 && translate('{} of {} digits', typedCount, codeLength)}</LiveRegion>
    </div>
  );
});

const Dots = observer(function Dots({ entry, stage }: { entry: CodeEntry; stage: Stage }) {
  const typedCount = entry.typedCodes[stage].length;
  return (
    <div className={styles.dots} data-wrong={entry.isWrong || undefined}>
      {Array.from({ length: codeLength }, (_, at) => (
        <span key={at} data-filled={at < typedCount || undefined} />
      ))}
    </div>
  );
});
