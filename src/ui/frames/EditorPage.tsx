import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { isTyping } from '../fields/isTyping';
import { useBack } from '../navigation/page';
import { PageFrame } from '../navigation/PageFrame';
import { useBeforeLeaving } from '../useBeforeLeaving';
import type { Editing } from './editing';
import { TitleBar } from './TitleBar';

interface EditorPageProps {
  title: string;
  editing: Pick<Editing<unknown>, 'hasSaveButton' | 'save' | 'back' | 'flush' | 'pause'>;
  /** Leaves without the rule: nothing that was edited counts. Where one can cancel, nothing goes out by itself. */
  onCancel?: () => void;
  children: ReactNode;
}

/** A text that is still being typed counts as typed to the end. Whatever else has the focus keeps it. */
const endTyping = () => isTyping() && (document.activeElement as HTMLElement).blur();

/** The page around an editor, left by the editor's own rule. */
export const EditorPage = observer(function EditorPage({ title, editing, onCancel, children }: EditorPageProps) {
  useBack(() => {
    endTyping();
    editing.back();
  });
  useBeforeLeaving(
    () => onCancel || editing.flush(),
    () => onCancel || editing.pause(),
  );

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
  return <PageFrame bar={<TitleBar title={title} action={actions} />}>{children}</PageFrame>;
});
