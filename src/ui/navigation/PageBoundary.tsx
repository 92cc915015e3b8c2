import { Component, type ReactNode, useContext } from 'react';
import { translate } from '../../core/texts/translate';
import { BackButton } from './BackButton';
import { EntryContext } from './page';
import { PageFrame } from './PageFrame';
import styles from './navigation.module.css';

/** Keeps the fault of one page from taking the others with it. The root's `onCaughtError` hears of it. */
export class PageBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override render() {
    return this.state.hasFailed ? <FailedPage /> : this.props.children;
  }
}

function FailedPage() {
  const entry = useContext(EntryContext);
  const text = (
    <p className={styles.waiting} role="alert">
      {translate('Error')}
    </p>
  );
  return entry?.kind === 'page' ? <PageFrame bar={<BackButton />}>{text}</PageFrame> : text;
}
