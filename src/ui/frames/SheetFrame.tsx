import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { BackButton } from '../navigation/BackButton';
import styles from './SheetFrame.module.css';

interface SheetFrameProps {
  title: string;
  onCancel: () => void;
  /** For a sheet with more than one step. */
  onBack?: () => void;
  cancelId?: string;
  /** Stands still under what scrolls. */
  footer?: ReactNode;
  children: ReactNode;
}

/** What surrounds the content of a sheet. Its title and buttons stand still while the content scrolls. */
export const SheetFrame = observer(function SheetFrame(props: SheetFrameProps) {
  const { title, onCancel, onBack, cancelId = 'picker.cancel', footer, children } = props;
  return (
    <div className={styles.frame}>
      <header className={styles.header}>
        {onBack ? (
          <BackButton id="decision.back" onPress={onBack} />
        ) : (
          <BackButton id={cancelId} label={translate('Cancel')} onPress={onCancel} />
        )}
        <h2 className={styles.title}>{title}</h2>
        {onBack && <Button kind="round" icon="close" label={translate('Cancel')} onPress={onCancel} id={cancelId} />}
      </header>
      <div className={styles.content}>{children}</div>
      {footer && <footer className={styles.footer}>{footer}</footer>}
    </div>
  );
});
