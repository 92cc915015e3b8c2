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
  const bound = bindSensor(holder, 'pm_delay_alarm');
  const isInMinutes = isKind(holder.record, 'powerSensor');
  const secondsPerUnit = isInMinutes ? 60 : 1;
  const pickDelay = async () => {
    const seconds = await pickDuration(navigator, {
      title: translate('Delay'),
      seconds: bound.value && bound.value * secondsPerUnit,
      max: maxSeconds,
      wheels: isInMinutes ? 'hm' : 'hms',
    });
    return seconds === undefined ? undefined : Math.floor(seconds / secondsPerUnit);
  };
  return (
    <PickerRow
      title={translate('Delay on Alarm State')}
      value={bound.value === undefined ? '--' : `${bound.value}${translate(isInMinutes ? ' min' : ' sec')}`}
      bound={bound}
      pick={pickDelay}
      needsConnection
      id="device.delay"
    />
  );
});
