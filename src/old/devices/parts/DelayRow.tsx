import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { isKind } from '../../../core/model/old/kinds';
import { translate } from '../../../core/texts/translate';
import { pickDuration } from '../../../ui/dates/pickDuration';
import { useNavigator } from '../../../ui/navigation/page';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { bindSensor } from './sensorSetting';

const maxSeconds = 9999;
/** Sensors whose delay is entered in minutes and seconds, without hours. */
const kindsWithoutHours = ['batterySensor', 'analogSensor', 'discreteSensor'] as const;

/** How long a device waits before it reports an alarm. */
export const DelayRow = observer(function DelayRow({ holder }: HolderProps) {
  if (!isKind(holder.record, 'measuringBlock')) return <DurationRow holder={holder} />;
  return (
    <NumberRow
      title={translate('Задержка для тревоги')}
      bound={bindSensor(holder, 'pm_delay_alarm', 0)}
      range={{ min: 0, max: maxSeconds, step: 1, unit: translate(' sec').trim() }}
      needsConnection
      id="device.delay"
    />
  );
});

/** A delay in minutes for power supply sensors, otherwise in seconds. */
const DurationRow = observer(function DurationRow({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const bound = bindSensor(holder, 'pm_delay_alarm');
  const isInMinutes = isKind(record, 'powerSensor');
  const secondsPerUnit = isInMinutes ? 60 : 1;
  const unit = isKind(record, 'batterySensor') ? '' : translate(isInMinutes ? ' min' : ' sec');
  const secondsWheels = kindsWithoutHours.some((kind) => isKind(record, kind)) ? 'ms' : 'hms';
  const pickDelay = async () => {
    const seconds = await pickDuration(navigator, {
      title: translate('Delay'),
      seconds: bound.value && bound.value * secondsPerUnit,
      max: maxSeconds,
      wheels: isInMinutes ? 'hm' : secondsWheels,
    });
    return seconds === undefined ? undefined : Math.floor(seconds / secondsPerUnit);
  };
  return (
    <PickerRow
      title={translate('Delay on Alarm State')}
      value={bound.value === undefined ? '--' : `${bound.value}${unit}`}
      bound={bound}
      pick={pickDelay}
      needsConnection
      id="device.delay"
    />
  );
});
