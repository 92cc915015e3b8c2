import type { ReactNode } from 'react';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { ProgressLine } from '../../ui/states/ProgressLine';
import styles from './schema.module.css';

interface SchemaFrameProps {
  title: string;
  /** Disables the whole page. */
  isBusy: boolean;
  isLoading?: boolean;
  children: ReactNode;
}

export function SchemaFrame({ title, isBusy, isLoading, children }: SchemaFrameProps) {
  const bar = (
    <>
      <TitleBar title={title} />
      <ProgressLine isBusy={isBusy || !!isLoading} />
    </>
  );
  return (
    <PageFrame bar={bar}>
      <div className={styles.page} inert={isBusy}>
        {children}
      </div>
    </PageFrame>
  );
}
