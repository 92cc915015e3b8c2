import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindDeviceFlag } from '../../../core/objects/old/deviceFlags';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { CorrectionRow } from '../parts/CorrectionRow';
import { DelayRow } from '../parts/DelayRow';
import { LimitsRow } from '../parts/LimitsSection';
import { bindSensor } from '../parts/sensorSetting';
import { isAirChannel } from './channels';

const range = { min: -9.9, max: 100, step: 0.1, gap: 2.1, unit: '°' };

/** The settings of one of a thermostat's two sensors, for the air or the floor. */
export const ChannelSection = observer(function ChannelSection({ holder }: HolderProps) {
  return (
    <Section title={translate(isAirChannel(holder.record) ? 'Датчик воздуха' : 'Датчик пола')} look="card">
      <CorrectionRow holder={holder} unit={range.unit} />
      <LimitsRow
        title={translate('Пороги оповещений')}
        low={bindSensor(holder, 'pm_min')}
        high={bindSensor(holder, 'pm_max')}
        range={range}
      />
      <SwitchRow
        title={translate('Оповещать о норме')}
        bound={bindDeviceFlag(holder, 'notif_norm_alarm')}
        needsConnection
        id="device.notif_norm_alarm"
      />
      <SwitchRow
        title={translate('Оповещать о тревоге')}
        bound={bindDeviceFlag(holder, 'notif_alarm_alarm')}
        needsConnection
        id="device.notif_alarm_alarm"
      />
      <DelayRow holder={holder} />
    </Section>
  );
});
