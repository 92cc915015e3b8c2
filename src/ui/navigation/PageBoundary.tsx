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
  /** Whether the page is shown. A failed page is retried when it is shown again. */
  isShown?: boolean;
  children: ReactNode;
}

interface BoundaryState {
  hasFailed: boolean;
  wasShown: boolean;
}

/** Catches the errors of one page, so that the other pages go on. The root's `onCaughtError` reports them. */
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

/** Replaces a failed page. If its code couldn't be fetched, it is retried once the connection is back. */
const FailedPage = observer(function FailedPage({ onRetry }: { onRetry: () => void }) {
  const entry = useContext(EntryContext);
  const connection = useContext(ConnectionContext);
  const message = (
    <div className={styles.waiting}>
      <p role="alert">{translate(connection.isLost ? 'No server connection' : 'Error')}</p>
      <RetryButton kind="text" onRetry={onRetry} id="nav.retry" />
    </div>
  );
  return entry?.kind === 'page' ? <PageFrame bar={<BackBar />}>{message}</PageFrame> : message;
});
