import { observer } from 'mobx-react-lite';
import { type ReactNode, useContext, useLayoutEffect } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { BackButton } from '../navigation/BackButton';
import { EntryContext } from '../navigation/page';
import styles from './SheetFrame.module.css';

interface SheetFrameProps {
  title: string;
  onCancel: () => void;
  /** For a sheet with more than one step. */
  onBack?: () => void;
  cancelId?: string;
  /** Keeps its height, whatever a search or the cloud brings into it. */
  isTall?: boolean;
  /** Stands still under what scrolls. */
  footer?: ReactNode;
  children: ReactNode;
}

/** What surrounds the content of a sheet. Its title and buttons stand still while the content scrolls. */
export const SheetFrame = observer(function SheetFrame(props: SheetFrameProps) {
  const { title, onCancel, onBack, cancelId = 'picker.cancel', isTall, footer, children } = props;
  const entry = useContext(EntryContext);
  // The sheet is called after its first heading, until another step has another one.
  useLayoutEffect(() => {
    if (entry?.element) entry.element.ariaLabel = title;
  }, [entry, title]);
  return (
    <div className={styles.frame} data-tall={isTall || undefined}>
      <header className={styles.header}>
        {onBack ? (
          <BackButton id="decision.back" onPress={onBack} />
        ) : (
          <BackButton id={cancelId} label={translate('Cancel')} onPress={onCancel} />
        )}
        <h2 className={styles.title} aria-live="polite">
          {title}
        </h2>
        {onBack && <Button kind="round" icon="close" label={translate('Cancel')} onPress={onCancel} id={cancelId} />}
      </header>
      <div className={styles.content}>{children}</div>
      {footer && <footer className={styles.footer}>{footer}</footer>}
    </div>
  );
});
