import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { readWeek } from '../../../controls/schedule/week';
import type { WeekBrush } from '../../../controls/schedule/WeekGrid';
import { WeekPage } from '../../../controls/schedule/WeekPage';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import type { AppNavigator } from '../../../ui/navigation/navigator';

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

const WeekEditor = observer(function WeekEditor({
  week: stored,
  close,
  ...page
}: WeekQuestion & { close: (week?: number[]) => void }) {
  const [painted, setPainted] = useState<ReadonlyMap<number, number>>(new Map());
  const before = readWeek([...stored], 7 * page.slots);
  const week = before.map((held, cell) => painted.get(cell) ?? held);
  const paint = (cells: readonly number[], value: number) =>
    setPainted((painted) => new Map([...painted, ...cells.map((cell) => [cell, value] as const)]));
  const finish = () => close(week.some((value, cell) => value !== before[cell]) ? week : undefined);
  return (
    <WeekPage
      {...page}
      week={week}
      paint={paint}
      close={<Button kind="round" icon="close" label={translate('Close')} onPress={finish} id="week.close" />}
    />
  );
});

/** Lets the user paint a copy of a week. Answers when he closes it by its button and it has changed. */
export function editWeek(navigator: AppNavigator, question: WeekQuestion): Promise<number[] | undefined> {
  return navigator.push(WeekEditor, question, { title: question.title });
}
