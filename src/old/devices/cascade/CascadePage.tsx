import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { sensorGroupNames } from '../../../core/model/old/heatingProgramme';
import { translate } from '../../../core/texts/translate';
import { useNavigator } from '../../../ui/navigation/page';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { DeviceRow } from '../parts/DeviceRow';
import { editSensorGroup, temperatureSensors } from '../parts/editSensorGroup';
import { NamedRow } from '../parts/NamedRow';
import { RecordScope } from '../parts/RecordScope';
import { SwitchSetting } from '../parts/SettingRows';
import { SettingsPage } from '../parts/SettingsPage';
import { ProgrammeStatus } from '../programmes/ProgrammeStatus';
import { bindCascade } from './cascade';
import { CascadeCircuits } from './CascadeCircuits';

const group = 'hydraulic_separator_sensors_group';
const maxRotationDays = 10;
const maxBoilers = 19;
const numbersTo = (max: number) => Array.from({ length: max + 1 }, (_, number) => String(number));

/** The settings of a cascade: its boilers, their order, and when another one is added or removed. */
export default observer(function CascadePage({ holder }: HolderProps) {
  const delays = [
    ['additions_delay', translate('Задержка добавления в каскад')],
    ['deletion_delay', translate('Задержка удаления из каскада')],
    ['boiler_on_off_delay', translate('Задержка включения и отключения котла')],
  ] as const;
  return (
    <SettingsPage title={translate('Настройки каскада')}>
      <RecordScope holder={holder}>
        <ProgrammeStatus holder={holder} />
        <Section title={translate('Global')} look="card">
          <SwitchSetting
            holder={holder}
            title={translate('Каскад в работе')}
            setting="flags.accept_heat_requests"
            needsConnection
          />
        </Section>
        <CascadeCircuits holder={holder} />
        <Section title={translate('Settings')} look="card">
          <NamedRow
            title={translate('Период ротации котлов, суток')}
            names={numbersTo(maxRotationDays)}
            bound={bindCascade(holder, 'rotation_period')}
            id="cascade.rotation_period"
          />
          {delays.map(([setting, title]) => (
            <NumberRow
              key={setting}
              title={title}
              range={{ min: 1, max: 360, step: 5, unit: translate('min') }}
              bound={bindCascade(holder, setting)}
              needsConnection
              id={`cascade.${setting}`}
            />
          ))}
          <NumberRow
            title={translate('Гистерезис, °C')}
            range={{ min: 1, max: 20, step: 1 }}
            bound={bindCascade(holder, 'hysteresis')}
            needsConnection
            id="cascade.hysteresis"
          />
        </Section>
        <SensorsSection holder={holder} />
        <Section title={translate('Аварийный режим')} look="card">
          <NamedRow
            title={translate('Число включаемых котлов')}
            names={[translate('Все'), ...numbersTo(maxBoilers).slice(1)]}
            bound={bindCascade(holder, 'emergency_size')}
            needsConnection
            id="cascade.emergency_size"
          />
        </Section>
      </RecordScope>
    </SettingsPage>
  );
});

/** The temperature sensors of the hydraulic separator, where the boilers' water comes together. */
const SensorsSection = observer(function SensorsSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const title = translate('Датчик °t гидрострелки');
  const heading = translate('Датчики °t гидрострелки');
  const edit = () => editSensorGroup(navigator, { title, heading, holder, group, canReserve: true });
  return (
    <Section title={translate('Termosensors')} look="card">
      <DeviceRow holder={holder} title={title} device={`${group}.sensor0`} {...temperatureSensors} />
      <Row
        title={translate('Расширенные настройки')}
        value={sensorGroupNames(record, group) || translate('Select')}
        onPress={() => void edit()}
        id="cascade.sensors"
      />
    </Section>
  );
});
