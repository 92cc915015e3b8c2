import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { translate } from '../../core/texts/translate';
import { Button, type ButtonProps } from '../basics/Button';
import styles from './EditorDialog.module.css';

interface EditorDialogProps {
  title: string;
  onCancel: () => void;
  cancelId?: string;
  onSave?: () => void;
  /** Overrides properties of the "Save" button. */
  saveButton?: Partial<Pick<ButtonProps, 'label' | 'isDisabled' | 'id'>>;
  children: ReactNode;
}

/** A small editor in the middle of the screen; open it by `navigator.dialog`. */
export const EditorDialog = observer(function EditorDialog(props: EditorDialogProps) {
  const { title, onCancel, cancelId = 'editor.cancel', onSave, saveButton, children } = props;
  return (
    <div className={styles.card}>
      <header className={styles.header}>
        <Button kind="text" label={translate('Cancel')} onPress={onCancel} id={cancelId} />
        <h2 className={styles.title}>{title}</h2>
        {onSave ? (
          <Button kind="text" label={translate('Save')} onPress={onSave} id="editor.save" {...saveButton} />
        ) : (
          <span />
        )}
      </header>
      <div className={styles.content}>{children}</div>
    </div>
  );
});
