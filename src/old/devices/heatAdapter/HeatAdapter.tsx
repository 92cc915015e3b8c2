import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindDevice, type DeviceSetting } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import type { Help } from '../../../ui/basics/explain';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { DeviceState, reportedNumber } from '../parts/DeviceState';
import { EditedNumberRow } from '../parts/EditedNumberRow';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { HeaterRows } from '../parts/HeaterRows';
import { JournalSection } from '../parts/JournalSection';
import { LimitsSection } from '../parts/LimitsSection';
import { ObjectHead } from '../parts/ObjectHead';
import { programmeLock } from '../parts/programmeLock';
import { SetpointRow } from '../parts/SetpointRow';

interface HeatAdapterProps extends HolderProps {
  /** The units of the adapter's output and input signals. */
  units: { output: string; input: string };
  setpointHelp: Help;
}

/** With firmware newer than this date, controllers lock the settings that a programme controls. */
const locksSince = new Date(2022, 0, 11);
const scale = { min: 0, max: 100, step: 1 };

/** The view of an adapter that controls a heat source by pulses or by a voltage. */
export const HeatAdapter = observer(function HeatAdapter({ holder, units, setpointHelp }: HeatAdapterProps) {
  const { record } = holder;
  const lock = programmeLock(record, locksSince);
  const bindNumber = (key: string, options?: Partial<DeviceSetting<'number'>>) =>
    bindDevice(holder, { at: `config.${key}`, type: 'number', command: 'set_pwm_adapter', missing: 0, ...options });
  const range = { ...scale, unit: units.output };
  const signals = [
    { label: `${translate('Выход')}, ${units.output}`, value: reportedNumber(record, 'output') },
    { label: `${translate('Вход')}, ${units.input}`, value: reportedNumber(record, 'input') },
  ];
  return (
    <>
      <ObjectHead holder={holder} />
      <DeviceState holder={holder} values={signals} />
      <Section title={translate('Control')} look="card">
        <SwitchRow
          title={translate('Enabled')}
          bound={bindDevice(holder, { at: 'config.enable', type: 'boolean', command: 'set_pwm_adapter', ...lock })}
          needsConnection
          id="adapter.enable"
        />
        <SetpointRow help={setpointHelp} bound={bindNumber('value', lock)} unit={units.output} id="adapter.setpoint" />
      </Section>
      <General holder={holder} firstRow={<HeaterRows holder={holder} />} />
      <Section title={translate('Аварийные настройки')} look="card">
        <EditedNumberRow
          title={translate('Задание')}
          heading={translate('Аварийные настройки')}
          colouring="redGreen"
          range={range}
          bound={bindNumber('emergency')}
          needsConnection
          id="adapter.emergency"
        />
      </Section>
      <LimitsSection
        title={translate('Пределы регулировки')}
        low={bindNumber('min')}
        high={bindNumber('max')}
        range={range}
      />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <FirmwareSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
