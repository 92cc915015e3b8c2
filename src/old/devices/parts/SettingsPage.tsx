import type { ReactNode } from 'react';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import styles from './SettingsPage.module.css';

interface SettingsPageProps {
  title: string;
  /** Shown beside the title. */
  action?: ReactNode;
  children: ReactNode;
}

/** A page for some of an object's settings. */
export const SettingsPage = ({ title, action, children }: SettingsPageProps) => (
  <PageFrame bar={<TitleBar title={title} action={action} />}>
    <div className={styles.sections}>{children}</div>
  </PageFrame>
);
