import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { limitText } from '../fields/inputFilters';
import { TextField } from '../fields/TextField';
import { EditorDialog } from '../frames/EditorDialog';
import type { AppNavigator } from '../navigation/navigator';

export interface TextQuestion {
  title: string;
  /** The field's label; by default the title. */
  label?: string;
  value?: string;
  maxLength?: number;
  /** The label of the button that confirms the text. */
  save: string;
  /** The prefix of the test ids, as in "monitoring.dialog.text", ".cancel" and ".apply". */
  id: string;
}

const TextDialog = observer(function TextDialog(props: TextQuestion & { close: (text?: string) => void }) {
  const { title, label = title, value = '', maxLength: characters, save, id, close } = props;
  const [text, setText] = useState(value);
  const trimmedText = text.trim();
  const apply = () => {
    if (trimmedText) close(trimmedText);
  };
  return (
    <EditorDialog
      title={title}
      onCancel={() => close()}
      cancelId={`${id}.cancel`}
      onSave={apply}
      saveButton={{ label: save, isDisabled: !trimmedText, id: `${id}.apply` }}
    >
      <TextField
        placeholder={label}
        value={text}
        onChange={setText}
        filter={limitText({ characters })}
        onFocus={({ target }) => target.select()}
        onEnter={apply}
        enterKeyHint="done"
        autoComplete="off"
        autoFocus
        id={`${id}.text`}
      />
    </EditorDialog>
  );
});

/** Asks for a name. Resolves with the trimmed text, which is never empty, or with undefined on cancel. */
export function askText(navigator: AppNavigator, question: TextQuestion): Promise<string | undefined> {
  return navigator.dialog(TextDialog, question);
}
