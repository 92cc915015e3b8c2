import { observer } from 'mobx-react-lite';
import { type ReactNode, useContext, useLayoutEffect } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { BackButton } from '../navigation/BackButton';
import { EntryContext } from '../navigation/page';
import styles from './SheetFrame.module.css';

interface SheetFrameProps {
  title: string;
  /** Without it the header has no button: the user closes the sheet by its handle or by a tap beside it. */
  onCancel?: () => void;
  /** Goes back one step, in a sheet that has several. */
  onBack?: () => void;
  cancelId?: string;
  /** Keeps the sheet's height fixed while its content loads or is searched. */
  isTall?: boolean;
  /** Stands at the end of the header. */
  action?: ReactNode;
  /** Stays fixed below the scrolling content. */
  footer?: ReactNode;
  children: ReactNode;
}

/** The frame of a sheet: a fixed header with title and buttons above the scrolling content. */
export const SheetFrame = observer(function SheetFrame(props: SheetFrameProps) {
  const { title, onCancel, onBack, cancelId = 'picker.cancel', isTall, action, footer, children } = props;
  const entry = useContext(EntryContext);
  // `EntryView` names the sheet after its first heading only; later steps have other titles.
  useLayoutEffect(() => {
    if (entry?.element) entry.element.ariaLabel = title;
  }, [entry, title]);
  return (
    <div className={styles.frame} data-tall={isTall || undefined}>
      <header className={styles.header}>
        {onBack ? (
          <BackButton id="decision.back" onPress={onBack} />
        ) : (
          onCancel && <BackButton id={cancelId} label={translate('Cancel')} onPress={onCancel} />
        )}
        <h2 className={styles.title} aria-live="polite">
          {title}
        </h2>
        {onBack && <Button kind="round" icon="close" label={translate('Cancel')} onPress={onCancel} id={cancelId} />}
        {action}
      </header>
      <div className={styles.content}>{children}</div>
      {footer && <footer className={styles.footer}>{footer}</footer>}
    </div>
  );
});
