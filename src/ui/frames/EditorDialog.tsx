import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import styles from './EditorDialog.module.css';

interface EditorDialogProps {
  title: string;
  onCancel: () => void;
  onSave?: () => void;
  children: ReactNode;
}

/** A small editor in the middle of the screen; open it by `navigator.dialog`. */
export const EditorDialog = observer(function EditorDialog({ title, onCancel, onSave, children }: EditorDialogProps) {
  return (
    <div className={styles.card}>
      <header className={styles.header}>
        <Button kind="text" label={translate('Cancel')} onPress={onCancel} id="editor.cancel" />
        <h2 className={styles.title}>{title}</h2>
        {onSave ? <Button kind="text" label={translate('Save')} onPress={onSave} id="editor.save" /> : <span />}
      </header>
      <div className={styles.content}>{children}</div>
    </div>
  );
});
