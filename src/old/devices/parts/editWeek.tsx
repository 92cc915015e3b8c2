import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { readWeek } from '../../../controls/schedule/week';
import type { WeekBrush } from '../../../controls/schedule/WeekGrid';
import { WeekPage } from '../../../controls/schedule/WeekPage';
import { askToSave, useUnsaved } from '../../../controls/Unsaved';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { useBack, useNavigator } from '../../../ui/navigation/page';

interface WeekQuestion {
  title: string;
  /** May be a getter: what others paint meanwhile stays, where the user doesn't. */
  week: readonly number[];
  slots: 24 | 48;
  brushes: readonly WeekBrush[];
  /** What the week may hold too, though it can't be painted. */
  others?: readonly WeekBrush[];
  /** The value of the brush that is chosen at first. */
  first?: number;
}

type Painted = ReadonlyMap<number, number>;

const WeekEditor = observer(function WeekEditor({
  week: stored,
  close,
  ...page
}: WeekQuestion & { close: (painted?: Painted) => void }) {
  const navigator = useNavigator();
  const [painted, setPainted] = useState<Painted>(new Map());
  const before = readWeek([...stored], 7 * page.slots);
  const week = paintOver(before, painted);
  const hasChanged = differ(week, before);
  const paint = (cells: readonly number[], value: number) =>
    setPainted((painted) => new Map([...painted, ...cells.map((cell) => [cell, value] as const)]));
  useUnsaved(() => hasChanged);
  useBack(async () => {
    if (!hasChanged) return close();
    const wantsToSave = await askToSave(navigator, translate('week.saveQuestion'));
    if (wantsToSave !== undefined) close(wantsToSave ? painted : undefined);
  });
  return (
    <WeekPage
      {...page}
      week={week}
      paint={paint}
      close={
        <Button
          kind="round"
          // A cross would promise to drop what it saves.
          icon={hasChanged ? 'check' : 'close'}
          label={translate(hasChanged ? 'Save' : 'Close')}
          onPress={() => close(painted)}
          id="week.close"
        />
      }
    />
  );
});

const paintOver = (week: readonly number[], painted: Painted) => week.map((held, cell) => painted.get(cell) ?? held);
const differ = (week: readonly number[], before: readonly number[]) =>
  week.some((value, cell) => value !== before[cell]);

/** Lets the user paint a copy of a week. Answers if it has changed when he closes it by its button or saves it. */
export async function editWeek(navigator: AppNavigator, question: WeekQuestion): Promise<number[] | undefined> {
  const painted = await navigator.push(WeekEditor, question, { title: question.title });
  if (!painted) return undefined;
  const before = readWeek([...question.week], 7 * question.slots);
  const week = paintOver(before, painted);
  return differ(week, before) ? week : undefined;
}
