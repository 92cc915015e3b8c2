import type { ReactNode } from 'react';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import styles from './SettingsPage.module.css';

/** A page for some of a programme's settings. */
export const SettingsPage = ({ title, children }: { title: string; children: ReactNode }) => (
  <PageFrame bar={<TitleBar title={title} />}>
    <div className={styles.sections}>{children}</div>
  </PageFrame>
);
