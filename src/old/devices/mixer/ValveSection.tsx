import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { pickDuration } from '../../../ui/dates/pickDuration';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Section } from '../../../ui/rows/Section';
import { EditedNumberRow } from '../parts/EditedNumberRow';
import { mixerSetting } from './setting';

/** The settings of the valve that a mixer turns. */
export const ValveSection = observer(function ValveSection({
  holder,
  firstRow,
}: HolderProps & { firstRow?: ReactNode }) {
  const openTitle = translate('Valve open for in Malfunction');
  return (
    <Section title={translate('Valve device')} look="card">
      {firstRow}
      <TimeRow
        holder={holder}
        title={translate('Full open time')}
        about={translate('mixer.openTime')}
        setting="full_open_seconds"
        range={{ max: 300 }}
      />
      <TimeRow
        holder={holder}
        title={translate('PWM period')}
        about={translate('mixer.period')}
        setting="pwm_period_seconds"
        range={{ min: 2, max: 1000 }}
      />
      <EditedNumberRow
        title={openTitle}
        heading={translate('Степень открытия')}
        help={{ title: openTitle, text: translate('mixer.emergency') }}
        range={{ min: 0, max: 100, step: 1, unit: '%' }}
        bound={bindDevice(holder, { ...mixerSetting('emerg_open_percent'), type: 'integer' })}
        needsConnection
        id="mixer.emerg_open_percent"
      />
    </Section>
  );
});

interface TimeRowProps extends HolderProps {
  title: string;
  about: string;
  setting: string;
  /** The allowed times, in seconds. */
  range: { min?: number; max: number };
}

const TimeRow = observer(function TimeRow({ holder, title, about, setting, range }: TimeRowProps) {
  const navigator = useNavigator();
  const bound = bindDevice(holder, { ...mixerSetting(setting), type: 'integer' });
  const { value } = bound;
  return (
    <PickerRow
      title={title}
      help={{ title, text: about }}
      value={value === undefined ? '--' : value + translate(' sec')}
      bound={bound}
      pick={() => pickDuration(navigator, { ...range, title, seconds: value, wheels: 'ms' })}
      needsConnection
      id={`mixer.${setting}`}
    />
  );
});
