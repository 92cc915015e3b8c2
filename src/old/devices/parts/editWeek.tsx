import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { readWeek } from '../../../controls/schedule/week';
import type { WeekBrush } from '../../../controls/schedule/WeekGrid';
import { WeekPage } from '../../../controls/schedule/WeekPage';
import { UnsavedGuard } from '../../../controls/UnsavedGuard';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { useOnlineSave } from '../../../ui/useOnlineSave';

interface WeekQuestion {
  title: string;
  /** Can be a getter: hours that another phone changes meanwhile are kept, unless the user has painted them too. */
  week: readonly number[];
  slots: 24 | 48;
  brushes: readonly WeekBrush[];
  /** Values that the week can contain, but that can't be painted. */
  otherBrushes?: readonly WeekBrush[];
  /** The value of the brush that is selected at first. */
  initialValue?: number;
}

type PaintedCells = ReadonlyMap<number, number>;

const WeekEditor = observer(function WeekEditor({
  week: stored,
  close,
  ...page
}: WeekQuestion & { close: (painted?: PaintedCells) => void }) {
  const [painted, setPainted] = useState<PaintedCells>(new Map());
  const storedWeek = readWeek([...stored], 7 * page.slots);
  const week = paintOver(storedWeek, painted);
  const hasChanged = hasChanges(week, storedWeek);
  const paint = (cells: readonly number[], value: number) =>
    setPainted((painted) => new Map([...painted, ...cells.map((cell) => [cell, value] as const)]));
  const save = useOnlineSave(() => close(painted));
  return (
    <>
      <UnsavedGuard
        draft={{ isUnsaved: hasChanged }}
        save={async () => save()}
        question={translate('week.saveQuestion')}
      />
      <WeekPage
        {...page}
        week={week}
        paint={paint}
        closeButton={
          <Button
            kind="round"
            // A cross would suggest that the changes are dropped, while the button saves them.
            icon={hasChanged ? 'check' : 'close'}
            label={translate(hasChanged ? 'Save' : 'Close')}
            onPress={hasChanged ? save : () => close(painted)}
            id="week.close"
          />
        }
      />
    </>
  );
});

const paintOver = (week: readonly number[], painted: PaintedCells) =>
  week.map((held, cell) => painted.get(cell) ?? held);
const hasChanges = (week: readonly number[], before: readonly number[]) =>
  week.some((value, cell) => value !== before[cell]);

/** Lets the user paint a week. Resolves to the new week, or to `undefined` if it wasn't changed or saved. */
export async function editWeek(navigator: AppNavigator, question: WeekQuestion): Promise<number[] | undefined> {
  const painted = await navigator.push(WeekEditor, question, { title: question.title });
  if (!painted) return undefined;
  const storedWeek = readWeek([...question.week], 7 * question.slots);
  const week = paintOver(storedWeek, painted);
  return hasChanges(week, storedWeek) ? week : undefined;
}
