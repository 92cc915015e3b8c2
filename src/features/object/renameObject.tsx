import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { textFilter } from '../../controls/kinds/textFilter';
import { bindControl, isTextAllowed } from '../../core/catalog/binding/controlBinding';
import { conditionsHold } from '../../core/catalog/binding/values';
import { currentCatalog } from '../../core/catalog/catalog';
import type { TextControl } from '../../core/catalog/controls';
import { type CatalogEntry, nameEntry, settingsSections } from '../../core/catalog/settings';
import type { CloudObject } from '../../core/objects/cloudObject';
import { TextField } from '../../ui/fields/TextField';
import { EditorDialog } from '../../ui/frames/EditorDialog';
import type { AppNavigator } from '../../ui/navigation/navigator';

export type NameEntry = CatalogEntry & { control: TextControl };

/** The control of the object's name, if it can be changed. */
export function nameControlOf(object: CloudObject): NameEntry | undefined {
  const catalog = currentCatalog();
  const settings = catalog.view(object.type, settingsSections).flatMap(({ groups }) => groups.flat());
  return [catalog.view(object.type, nameEntry), ...settings].find(
    (entry): entry is NameEntry =>
      entry?.control.kind === 'text' && entry.control.path === 'name' && conditionsHold(object, entry.conditions),
  );
}

/** Asks for a new name, which shows once the controller has accepted it. */
export async function renameObject(navigator: AppNavigator, object: CloudObject, entry: NameEntry): Promise<void> {
  const { control, caption } = entry;
  const binding = bindControl(object, control);
  const { value = '' } = binding;
  const question = { title: caption, name: value, control, type: object.type };
  const name = (await navigator.dialog(NameDialog, question))?.trim();
  // `set` tells the user if this is no longer possible.
  if (name && name !== binding.value) binding.set(name);
}

interface NameDialogProps {
  title: string;
  name: string;
  control: TextControl;
  type: number;
  close: (name?: string) => void;
}

const emptyInput = { text: '', start: 0, end: 0 };

const NameDialog = observer(function NameDialog({ title, name, control, type, close }: NameDialogProps) {
  const filter = textFilter(control, type);
  // A name set elsewhere can exceed the limit.
  const [text, setText] = useState(() => filter(emptyInput, { text: name, start: 0, end: 0 }).text);
  const isAllowed = isTextAllowed(control, text.trim(), type);
  const save = () => {
    if (isAllowed) close(text);
  };
  return (
    <EditorDialog title={title} onCancel={() => close()} onSave={save} saveButton={{ isDisabled: !isAllowed }}>
      <TextField
        placeholder={title}
        value={text}
        onChange={setText}
        filter={filter}
        onFocus={({ target }) => target.select()}
        onEnter={save}
        enterKeyHint="done"
        autoComplete="off"
        autoFocus
        id="object.rename.name"
      />
    </EditorDialog>
  );
});
