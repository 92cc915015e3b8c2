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
import { type BoardLine, type BoardObject, colours, linesOf } from './boardLines';
import styles from './boards.module.css';
import { canHave } from './choice';
import type { GraphBoards } from './graphBoards';

export async function addObject(navigator: AppNavigator, boards: GraphBoards): Promise<void> {
  const { shownId, known } = boards;
  const answer = await decide(navigator, async (ask) => {
    const [picked] = await askForObjects(ask, {
      title: catalogText('app.compareAdd'),
      save: async ([object]) => object && boards.loadObject(object),
    });
    const { id, name, type } = known.get(picked!.id)!;
    const object = { id, name, type };
    const [only, ...others] = linesOf(object, known);
    const isClear = only && !others.length && !boards.shown.chosen.has(id);
    return { object, lines: isClear ? [only.line] : await askForLines(ask, boards, object) };
  });
  if (answer && boards.shownId === shownId) await boards.setLines(answer.object, answer.lines);
}

/** Lets the user change which lines of an object the board shows. */
export async function changeLines(navigator: AppNavigator, boards: GraphBoards, object: BoardObject): Promise<void> {
  const { shownId } = boards;
  const lines = await decide(navigator, (ask) => askForLines(ask, boards, object));
  if (lines && boards.shownId === shownId) await boards.setLines(object, lines);
}

function askForLines(ask: Ask, boards: GraphBoards, object: BoardObject): Promise<readonly number[]> {
  const isEmpty = !linesOf(object, boards.known).length;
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
  const { shown, known } = boards;
  const [chosen, setChosen] = useState<readonly number[]>(shown.chosen.get(object.id) ?? []);
  const offered = linesOf(object, known);
  return (
    <div className={styles.picker}>
      <Section>
        {offered.map((own) => {
          const { line, caption, unit } = own;
          const isChosen = chosen.includes(line);
          const place = `${object.id}.${line}`;
          return (
            <CheckRow
              key={line}
              title={[caption, unit].filter(Boolean).join(', ')}
              isChecked={isChosen}
              isDisabled={!isChosen && !canHave(shown, object, [...chosen, line], known)}
              onChange={() => setChosen(isChosen ? chosen.filter((other) => other !== line) : [...chosen, line])}
              trailing={isChosen && <Mark boards={boards} object={object} chosen={chosen} own={own} />}
              id={`graphs.combined.metric.${place}`}
            />
          );
        })}
      </Section>
      <Button
        label={translate('Ready')}
        isDisabled={!chosen.length}
        onPress={() => onReady(chosen)}
        id="graphs.combined.ready"
      />
    </div>
  );
});

interface MarkProps extends Omit<LinePickerProps, 'onReady'> {
  chosen: readonly number[];
  own: BoardLine;
}

/** A dot in the colour that the line will have on the chart. */
const Mark = observer(function Mark({ boards, object, chosen, own: { line, series } }: MarkProps) {
  const { theme } = useApp();
  const colour =
    series.kind === 'line'
      ? colours[boards.placeOf(object, line, chosen) % colours.length]
      : statusColour(boards.stateOf(object.id, line) ?? { tone: 'muted' }, 'chart', theme.isDark);
  return (
    <i
      className={styles.dot}
      style={{ background: colour }}
      data-testid={`combinedChart.metric.${object.id}.${line}`}
    />
  );
});
