import { useEffect, useState } from 'react';
import type { JsonMap } from '../core/json/json';
import { translate } from '../core/texts/translate';
import { Button } from '../ui/basics/Button';
import { Icon } from '../ui/icons/Icon';
import { PageFrame } from '../ui/navigation/PageFrame';
import styles from './start.module.css';

const seconds = 5;

/** An announcement of the maker, which can be closed once it has had time to be read. */
export function MaintenancePage({ notice, close }: { notice: JsonMap; close: () => void }) {
  const [left, setLeft] = useState(seconds);
  useEffect(() => {
    const timer = setInterval(() => setLeft((before) => Math.max(before - 1, 0)), 1000);
    return () => clearInterval(timer);
  }, []);
  const text = (key: string) => (typeof notice[key] === 'string' ? notice[key] : '');
  return (
    <PageFrame>
      <div className={styles.maintenance}>
        <Icon name="wrench-clock" size={117} />
        <h1>{text('header')}</h1>
        <p>{text('message')}</p>
        <p className={styles.more}>{text('submessage')}</p>
        <Button label={translate('Close')} isDisabled={left > 0} onPress={close} id="maintenance.close" />
        <p className={styles.more} role="timer">
          {left > 0 && left + translate(' sec')}
        </p>
      </div>
    </PageFrame>
  );
}
