import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { boilerBus } from '../../../core/model/old/boilerBus';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { EditedNumberRow } from '../parts/EditedNumberRow';
import { Warning } from '../parts/Warning';
import { LimitsRow } from './LimitsRow';
import { bindNumber, bindSwitch } from './setting';

export const HotWaterSection = observer(function HotWaterSection({ holder }: HolderProps) {
  const { record } = holder;
  if (!(record instanceof BoilerAdapterRecord)) return null;
  const { hotWaterSetpoint = NaN, hotWaterMinTemperature = -Infinity, hotWaterMaxTemperature = Infinity } = record;
  const isBeyond = hotWaterSetpoint < hotWaterMinTemperature || hotWaterSetpoint > hotWaterMaxTemperature;
  // The setpoint of a boiler that only heats may never have been set, and lie beyond the limits.
  const isOff = record.hotWater === 0;
  return (
    <Section title={translate('Hot water temperature (DHW)')} look="card">
      {isBeyond && !isOff && <Warning text={translate('boiler.hotWater.beyond')} />}
      <SwitchRow
        title={translate('Enable DHW')}
        bound={bindSwitch(holder, 'heat_water', { staleSnapshots: 1 })}
        needsConnection
        id="boiler.hotWater"
      />
      <EditedNumberRow
        title={translate('Temperature DHW')}
        colouring="redGreen"
        range={{ min: 0, max: 100, step: 1, unit: '°' }}
        bound={bindNumber(holder, 'set_heat_water_temperature', { staleSnapshots: 1 })}
        needsConnection
        id="boiler.hotWaterSetpoint"
      />
      <LimitsRow
        holder={holder}
        title={translate('DHW limits')}
        keys={['heat_water_min_temperature', 'heat_water_max_temperature']}
        range={{ min: 0, max: 85, step: 1, unit: '°' }}
        id="boiler.hotWaterLimits"
      />
      {boilerBus(record) === 'OpenTherm' && (
        <SwitchRow
          title={translate('Additional DHW functions')}
          description={translate('boiler.moreHotWater.about')}
          bound={bindSwitch(holder, 'channel_2_status', { staleSnapshots: 1 })}
          needsConnection
          id="boiler.moreHotWater"
        />
      )}
    </Section>
  );
});
