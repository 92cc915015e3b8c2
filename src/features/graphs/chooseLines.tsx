import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { askForObjects } from '../../controls/picker/pickObject';
import { statusColour } from '../../controls/tones';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { decide } from '../../ui/decide/decide';
import type { Ask } from '../../ui/decide/decision';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { CheckRow } from '../../ui/rows/CheckRow';
import { Section } from '../../ui/rows/Section';
import { type BoardLine, type BoardObject, linesOf } from './boardLines';
import styles from './boards.module.css';
import { hasRoomFor } from './editBoard';
import type { GraphBoards } from './graphBoards';

export async function addObject(navigator: AppNavigator, boards: GraphBoards): Promise<void> {
  const { selectedId, loadedObjects } = boards;
  const choice = await decide(navigator, async (ask) => {
    const [pickedObject] = await askForObjects(ask, {
      title: catalogText('app.compareAdd'),
      save: async ([object]) => object && boards.loadObject(object),
    });
    const { id, name, type } = loadedObjects.get(pickedObject!.id)!;
    const object = { id, name, type };
    const [firstLine, ...otherLines] = linesOf(object, loadedObjects);
    const hasOneChoice = firstLine && !otherLines.length && !boards.selectedBoard.shownLines.has(id);
    return { object, lines: hasOneChoice ? [firstLine.line] : await askForLines(ask, boards, object) };
  });
  if (choice && boards.selectedId === selectedId) await boards.setLines(choice.object, choice.lines);
}

/** Lets the user change which lines of an object the board shows. */
export async function changeLines(navigator: AppNavigator, boards: GraphBoards, object: BoardObject): Promise<void> {
  const { selectedId } = boards;
  const lines = await decide(navigator, (ask) => askForLines(ask, boards, object));
  if (lines && boards.selectedId === selectedId) await boards.setLines(object, lines);
}

function askForLines(ask: Ask, boards: GraphBoards, object: BoardObject): Promise<readonly number[]> {
  const isEmpty = !linesOf(object, boards.loadedObjects).length;
  return ask<readonly number[]>({
    id: `lines ${object.id}`,
    title: object.name,
    subtitle: isEmpty ? translate('No chart metrics') : catalogText('app.compareMetric'),
    content: (step) =>
      isEmpty ? (
        <Button label={translate('Close')} onPress={step.cancel} id="graphs.combined.close" />
      ) : (
        <LinePicker boards={boards} object={object} onReady={step.answer} />
      ),
  });
}

interface LinePickerProps {
  boards: GraphBoards;
  object: BoardObject;
  onReady: (lines: readonly number[]) => void;
}

const LinePicker = observer(function LinePicker({ boards, object, onReady }: LinePickerProps) {
  const { selectedBoard, loadedObjects } = boards;
  const [selectedLines, selectLines] = useState<readonly number[]>(selectedBoard.shownLines.get(object.id) ?? []);
  const offeredLines = linesOf(object, loadedObjects);
  return (
    <div className={styles.picker}>
      <Section>
        {offeredLines.map((boardLine) => {
          const { line, caption, unit } = boardLine;
          const isChosen = selectedLines.includes(line);
          const lineId = `${object.id}.${line}`;
          return (
            <CheckRow
              key={line}
              title={[caption, unit].filter(Boolean).join(', ')}
              isChecked={isChosen}
              isDisabled={!isChosen && !hasRoomFor(selectedBoard, object, [...selectedLines, line], loadedObjects)}
              onChange={() =>
                selectLines(isChosen ? selectedLines.filter((other) => other !== line) : [...selectedLines, line])
              }
              trailing={
                isChosen && (
                  <LineDot boards={boards} object={object} selectedLines={selectedLines} boardLine={boardLine} />
                )
              }
              id={`graphs.combined.metric.${lineId}`}
            />
          );
        })}
      </Section>
      <Button
        label={translate('Ready')}
        isDisabled={!selectedLines.length}
        onPress={() => onReady(selectedLines)}
        id="graphs.combined.ready"
      />
    </div>
  );
});

interface LineDotProps extends Omit<LinePickerProps, 'onReady'> {
  selectedLines: readonly number[];
  boardLine: BoardLine;
}

/** A dot in the colour that the line will have on the chart. */
const LineDot = observer(function LineDot({
  boards,
  object,
  selectedLines,
  boardLine: { line, series },
}: LineDotProps) {
  const { theme } = useApp();
  const colour =
    series.kind === 'line'
      ? boards.colourOf(object, line, selectedLines)
      : statusColour(boards.stateOf(object.id, line) ?? { tone: 'muted' }, 'chart', theme.isDark);
  return (
    <i
      className={styles.dot}
      style={{ background: colour }}
      data-testid={`combinedChart.metric.${object.id}.${line}`}
    />
  );
});
