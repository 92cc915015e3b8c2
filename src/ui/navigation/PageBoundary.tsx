import { observer } from 'mobx-react-lite';
import { Component, type ReactNode, useContext } from 'react';
import { translate } from '../../core/texts/translate';
import { ConnectionContext } from '../appContext';
import { RetryButton } from '../states/RetryButton';
import { BackBar } from './BackBar';
import styles from './navigation.module.css';
import { EntryContext } from './page';
import { PageFrame } from './PageFrame';

interface BoundaryProps {
  /** A page that failed is tried again when it comes back on show. */
  isShown?: boolean;
  children: ReactNode;
}

interface BoundaryState {
  hasFailed: boolean;
  wasShown: boolean;
}

/** Keeps the fault of one page from taking the others with it. The root's `onCaughtError` hears of it. */
export class PageBoundary extends Component<BoundaryProps, BoundaryState> {
  override state = { hasFailed: false, wasShown: true };

  static getDerivedStateFromProps({ isShown = true }: BoundaryProps, { hasFailed, wasShown }: BoundaryState) {
    return { hasFailed: hasFailed && (wasShown || !isShown), wasShown: isShown };
  }

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override render() {
    return this.state.hasFailed ? <FailedPage onRetry={this.retry} /> : this.props.children;
  }

  private readonly retry = () => this.setState({ hasFailed: false });
}

/** Without a connection the page's own code can't come; it does once that is back. */
const FailedPage = observer(function FailedPage({ onRetry }: { onRetry: () => void }) {
  const entry = useContext(EntryContext);
  const connection = useContext(ConnectionContext);
  const text = (
    <div className={styles.waiting}>
      <p role="alert">{translate(connection.isLost ? 'No server connection' : 'Error')}</p>
      <RetryButton kind="text" onRetry={onRetry} id="nav.retry" />
    </div>
  );
  return entry?.kind === 'page' ? <PageFrame bar={<BackBar />}>{text}</PageFrame> : text;
});
