import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { uptimeText } from '../../../core/model/old/uptime';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { writeDecimal } from '../../../ui/fields/number';
import { pickNumber } from '../../../ui/fields/pickNumber';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { HistoryCard } from '../history/HistoryCard';
import { PidSection } from '../mixer/PidSection';
import { mixerSetting } from '../mixer/setting';
import { ValveSection } from '../mixer/ValveSection';
import { DeviceFacts } from '../parts/DeviceFacts';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { LimitsRow } from '../parts/LimitsSection';
import { ObjectHead } from '../parts/ObjectHead';
import { Readings } from '../parts/Readings';

/** A drive that turns a circuit's mixing valve, to keep the coolant at a temperature. */
export default observer(function Mixer({ holder }: HolderProps) {
  const { record } = holder;
  const debugTitle = translate('Debug mode');
  const bindLimit = (key: 'min' | 'max') => bindDevice(holder, { ...mixerSetting(key), type: 'number' });
  return (
    <>
      <ObjectHead holder={holder} />
      <Section look="card">
        <Readings
          isDivided
          values={[
            { label: translate('Цель'), value: degrees(record, 'config', 'value') },
            { label: translate('Сейчас'), value: degrees(record, 'state', 'agent_value') },
          ]}
        />
      </Section>
      <General holder={holder}>
        <SwitchRow
          title={debugTitle}
          help={{ title: debugTitle, text: translate('mixer.debug') }}
          bound={bindDevice(holder, { ...mixerSetting('flags.debug_journal'), type: 'boolean' })}
          needsConnection
          id="mixer.debug"
        />
      </General>
      <ControlSection holder={holder} />
      <Section title={translate('Coolant')} look="card">
        <LimitsRow
          title={translate('Coolant body limits')}
          low={bindLimit('min')}
          high={bindLimit('max')}
          range={{ min: 0, max: 85, step: 1, unit: '°' }}
          scaleEnd={100}
        />
      </Section>
      <ValveSection holder={holder} />
      <PidSection holder={holder} />
      <HistoryCard holder={holder} />
      <FirmwareSection holder={holder} uptime={uptimeText(record)} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});

const ControlSection = observer(function ControlSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const lock = isDriven(holder.record)
    ? { isEnabled: false, whyNot: translate('Some settings used in programm') }
    : undefined;
  const setpoint = bindDevice(holder, { ...mixerSetting('value'), param: 'config_value', type: 'number', ...lock });
  const regulation = { ...mixerSetting('control.regulation'), param: 'config_regulation' };
  const title = translate('Setpoint');
  const { value } = setpoint;
  const question = { title, value: value && Math.round(value), min: -40, max: 100, step: 1, unit: '°' };
  return (
    <Section title={translate('Control')} look="card">
      <SwitchRow
        title={translate('Regulation enabled')}
        bound={bindDevice(holder, { ...regulation, type: 'boolean', ...lock })}
        needsConnection
        id="mixer.regulation"
      />
      <PickerRow
        title={title}
        value={value === undefined ? '--' : `${writeDecimal(value)}°`}
        bound={setpoint}
        pick={() => pickNumber(navigator, question)}
        needsConnection
        id="mixer.setpoint"
      />
    </Section>
  );
});

/** Whether a programme controls the mixer. */
const isDriven = ({ json }: ObjectRecord) =>
  readJsonPath(['lk', 'control_locked'], json, 'flag') === true &&
  readJsonPath(['lk', 'under_control', 'id'], json, 'integer') !== undefined;

function degrees({ json }: ObjectRecord, ...path: string[]): string {
  const value = readJsonPath(path, json, 'number');
  return value === undefined ? '--' : `${value.toFixed(2)}°`;
}
