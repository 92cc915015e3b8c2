import { useEffect, useState } from 'react';
import type { JsonMap } from '../core/json/json';
import { translate } from '../core/texts/translate';
import { Button } from '../ui/basics/Button';
import { Icon } from '../ui/icons/Icon';
import { PageFrame } from '../ui/navigation/PageFrame';
import styles from './start.module.css';

const closeDelay = 5;

/** The maker's announcement, which can be closed after a few seconds. */
export function MaintenancePage({ notice, close }: { notice: JsonMap; close: () => void }) {
  const [secondsLeft, setSecondsLeft] = useState(closeDelay);
  const [isClosed, setIsClosed] = useState(false);
  useEffect(() => {
    const timer = setInterval(() => setSecondsLeft((before) => Math.max(before - 1, 0)), 1000);
    return () => clearInterval(timer);
  }, []);
  const text = (key: string) => (typeof notice[key] === 'string' ? notice[key] : '');
  const closePage = () => {
    // The page stays until the app has found out who is signed in.
    setIsClosed(true);
    close();
  };
  return (
    <div className={styles.screen}>
      <PageFrame>
        <div className={styles.maintenance}>
          <Icon name="assets/icons/maintenance.svg" size={117} />
          <h1>{text('header')}</h1>
          <p>{text('message')}</p>
          <p className={styles.more}>{text('submessage')}</p>
          <Button
            label={translate('Close')}
            isDisabled={secondsLeft > 0}
            isBusy={isClosed}
            onPress={closePage}
            id="maintenance.close"
          />
          {secondsLeft > 0 && (
            <p className={styles.left} role="timer">
              {secondsLeft + translate(' sec')}
            </p>
          )}
        </div>
      </PageFrame>
    </div>
  );
}
