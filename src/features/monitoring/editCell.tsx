import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { askForObjects } from '../../controls/picker/pickObject';
import { showObject } from '../../controls/showObject';
import { objectStatusText } from '../../core/catalog/binding/status';
import type { Cell, MonitoringTable } from '../../core/lists/tables';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { type ActionItem, ActionList } from '../../ui/choices/ActionList';
import { decide } from '../../ui/decide/decide';
import type { Ask } from '../../ui/decide/decision';
import { TextField } from '../../ui/fields/TextField';
import type { AppNavigator } from '../../ui/navigation/navigator';
import styles from './monitoring.module.css';

type CellChoice = 'open' | 'pickObject' | 'text' | 'clear';

/** Lets the user put an object or a text into a cell, clear it, or open its object. */
export async function editCell(navigator: AppNavigator, table: MonitoringTable, cell: Cell): Promise<void> {
  const { object, text } = cell;
  const newContent = await decide(navigator, async (ask): Promise<{ object?: CloudObject; text?: string } | 'open'> => {
    const choice = await ask<CellChoice>({
      title: object?.name || text || translate('Choose'),
      subtitle: object && objectStatusText(object),
      content: (step) => <ActionList items={choicesFor(cell, step.answer)} />,
    });
    if (choice === 'open') return 'open';
    if (choice === 'pickObject') return { object: (await askForObjects(ask, { title: translate('Choose') }))[0] };
    return { text: choice === 'text' ? await askForText(ask, text) : '' };
  });
  if (newContent === 'open') await showObject(navigator, object!);
  else if (newContent) await table.fill(cell, { objectId: newContent.object?.id, text: newContent.text });
}

/** A text has to be cleared before the cell can take an object. */
function choicesFor({ object, text }: Cell, choose: (choice: CellChoice) => void): ActionItem[] {
  const item = (choice: CellChoice, label: string, icon: string, overrides?: Partial<ActionItem>): ActionItem => ({
    id: `monitoring.cell.${choice === 'text' ? 'textChoice' : choice}`,
    label,
    icon,
    onPress: () => choose(choice),
    ...overrides,
  });
  const withChevron = { hasChevron: true };
  const clearItem = item('clear', translate('Monitoring-cell-clear'), 'qelvo-icon-trash-can', { kind: 'danger' });
  const textItem = item('text', translate('Monitoring-cell-text'), 'Pencil', withChevron);
  if (object)
    return [
      item('open', translate('Monitoring-open-object'), 'qci-cube'),
      item('pickObject', translate('Monitoring-replace-object'), 'qelvo-icon-rotate', withChevron),
      clearItem,
    ];
  if (text) return [textItem, clearItem];
  return [item('pickObject', translate('Monitoring-cell-object'), 'qci-cube', withChevron), textItem];
}

function askForText(ask: Ask, text: string): Promise<string> {
  return ask<string>({
    title: translate('Monitoring-cell-text'),
    content: (step) => <CellText text={text} onApply={(typed) => step.answer(typed.trim())} />,
  });
}

const CellText = observer(function CellText(props: { text: string; onApply: (text: string) => void }) {
  const [text, setText] = useState(props.text);
  const apply = () => props.onApply(text);
  return (
    <div className={styles.text}>
      <TextField
        placeholder={translate('Monitoring-cell-text')}
        value={text}
        onChange={setText}
        onEnter={apply}
        enterKeyHint="done"
        autoComplete="off"
        autoFocus
        id="monitoring.cell.text"
      />
      <Button kind="plain" label={translate('Apply')} onPress={apply} id="monitoring.cell.apply" />
    </div>
  );
});
