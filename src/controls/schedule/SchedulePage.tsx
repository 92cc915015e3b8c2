import { observer } from 'mobx-react-lite';
import { bindControl } from '../../core/catalog/binding/controlBinding';
import type { ScheduleControl, ScheduleOption } from '../../core/catalog/controls';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { brushNumber, cellCount, colourOf, offeredBrushes, paintWeek, readWeek, slotsPerDay } from './week';
import type { WeekBrush } from './WeekGrid';
import { WeekPage } from './WeekPage';

interface SchedulePageProps {
  object: CloudObject;
  control: ScheduleControl;
  title: string;
  close: () => void;
}

/** A week of hours or half-hours, painted with the object's modes. Each stroke is sent at once. */
export default observer(function SchedulePage({ object, control, title, close }: SchedulePageProps) {
  const count = cellCount(control);
  const { isEnabled, value } = bindControl(object, control);
  const paint = (cells: readonly number[], brush: number) => {
    const { command, path } = control;
    object.queueEdit(command, path, path, (stored) => paintWeek(stored, count, cells, brush));
  };
  return (
    <WeekPage
      title={title}
      week={readWeek(value, count)}
      slots={slotsPerDay(control)}
      brushes={offeredBrushes(object, control).map(toBrush)}
      otherBrushes={control.options.map(toBrush)}
      isEnabled={isEnabled}
      paint={paint}
      closeButton={<Button kind="round" icon="close" label={translate('Close')} onPress={close} id="nav.back" />}
    />
  );
});

const toBrush = (option: ScheduleOption): WeekBrush => ({
  value: brushNumber(option),
  label: option.label,
  colour: colourOf(option.color),
});
