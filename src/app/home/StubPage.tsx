import { BackBar } from '../../ui/navigation/BackBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './home.module.css';

/** The placeholder for a tab that has no page. */
export function StubPage({ label }: { label: string }) {
  return (
    <PageFrame bar={<BackBar />}>
      <p className={styles.stub}>{label}</p>
    </PageFrame>
  );
}
