import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { writeDecimal } from '../../../ui/fields/number';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { HistoryCard } from '../history/HistoryCard';
import { PidSection } from '../mixer/PidSection';
import { mixerSetting } from '../mixer/setting';
import { ValveSection } from '../mixer/ValveSection';
import { DeviceFacts } from '../parts/DeviceFacts';
import { DeviceState, reportedNumber } from '../parts/DeviceState';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { LimitsRow } from '../parts/LimitsSection';
import { ObjectHead } from '../parts/ObjectHead';
import { programmeLock } from '../parts/programmeLock';
import { SetpointRow } from '../parts/SetpointRow';

/** With firmware newer than this date, controllers lock the settings that a programme controls. */
const locksSince = new Date(2022, 10, 1);

/** The adapter of a mixing unit, which also works without a programme. */
export default observer(function MixingUnit({ holder }: HolderProps) {
  const { record } = holder;
  const lock = programmeLock(record, locksSince);
  const bindNumber = (key: string, options?: typeof lock) =>
    bindDevice(holder, { ...mixerSetting(key), type: 'number', missing: 0, ...options });
  const setpoint = bindNumber('value', lock);
  return (
    <>
      <ObjectHead holder={holder} />
      <DeviceState
        holder={holder}
        values={[
          { label: `${translate('Поддерживается')}, °C`, value: writeDecimal(setpoint.value!) },
          { label: `${translate('Сейчас')}, °C`, value: reportedNumber(record, 'agent_value') },
          { label: `${translate('Выход')}, %`, value: reportedNumber(record, 'output_percent') },
          { label: `${translate('Положение')}, %`, value: reportedNumber(record, 'feedback_percent') },
        ]}
      />
      <Section title={translate('Control')} look="card">
        <SwitchRow
          title={translate('Enabled')}
          bound={bindDevice(holder, { ...mixerSetting('control.regulation'), type: 'boolean', ...lock })}
          needsConnection
          id="mixer.regulation"
        />
        <SetpointRow
          help={{ title: translate('Coolant body setpoint'), text: translate('mixer.setpoint') }}
          bound={setpoint}
          unit="°"
          id="mixer.setpoint"
        />
      </Section>
      <General holder={holder} />
      <Section title={translate('Coolant')} look="card">
        <LimitsRow
          heading={translate('Пределы регулировки')}
          low={bindNumber('min')}
          high={bindNumber('max')}
          range={{ min: 0, max: 100, step: 1, unit: '°' }}
        />
      </Section>
      <ValveSection
        holder={holder}
        firstRow={<Row title={translate('Тип устройства')} value={translate('Привод смесительного крана')} />}
      />
      <PidSection holder={holder} decimals={3} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <FirmwareSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
