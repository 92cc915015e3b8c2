import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { endTyping } from '../fields/isTyping';
import { useBack } from '../navigation/page';
import { PageFrame } from '../navigation/PageFrame';
import { useBeforeLeaving } from '../useBeforeLeaving';
import type { Editing } from './editing';
import styles from './EditorPage.module.css';
import { TitleBar } from './TitleBar';

interface EditorPageProps {
  title: string;
  editing: Pick<Editing<unknown>, 'hasSaveButton' | 'save' | 'back' | 'pause'>;
  /** Adds a "Cancel" button, which discards the changes. With it, hiding the app or covering the page sends nothing. */
  onCancel?: () => void;
  children: ReactNode;
}

/** The page around an editor. "Back" follows the rules of `Editing`. */
export const EditorPage = observer(function EditorPage({ title, editing, onCancel, children }: EditorPageProps) {
  useBack(() => editing.back());
  useBeforeLeaving(() => onCancel || editing.pause());

  const save = () => {
    endTyping();
    editing.save();
  };
  const actions = (
    <>
      {onCancel && <Button kind="text" label={translate('Cancel')} onPress={onCancel} id="editor.cancel" />}
      {editing.hasSaveButton && <Button kind="text" label={translate('Save')} onPress={save} id="editor.save" />}
    </>
  );
  const bar = (
    <div className={styles.bar}>
      <TitleBar title={title} action={actions} />
    </div>
  );
  return <PageFrame bar={bar}>{children}</PageFrame>;
});
