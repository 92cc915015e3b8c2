import { useContext } from 'react';
import { translate } from '../../core/texts/translate';
import { BackBar } from './BackBar';
import styles from './navigation.module.css';
import { EntryContext } from './page';
import { PageFrame } from './PageFrame';

/** The placeholder for a view whose code is loading. */
export function WaitingPage() {
  const entry = useContext(EntryContext);
  const spinner = <div className={styles.spinner} role="progressbar" aria-label={translate('Loading')} />;
  if (entry?.kind !== 'page') return <div className={styles.waiting}>{spinner}</div>;
  return (
    <PageFrame bar={<BackBar />}>
      <div className={styles.waiting}>{spinner}</div>
    </PageFrame>
  );
}
