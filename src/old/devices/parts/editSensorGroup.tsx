import { observer } from 'mobx-react-lite';
import type { SensorGroup } from '../../../core/model/old/programmeSettings';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { bindProgramme } from '../../../core/objects/old/programme';
import { translate } from '../../../core/texts/translate';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { Section } from '../../../ui/rows/Section';
import { DeviceRow } from './DeviceRow';
import { NamedRow } from './NamedRow';
import { SettingsPage } from './SettingsPage';

interface SensorGroupPage {
  /** The title of the first sensor's row, and of the page unless it has a `heading`. */
  title: string;
  heading?: string;
  holder: ObjectHolder;
  group: SensorGroup;
  /** Whether the second sensor can serve as a fallback for the first. */
  canReserve: boolean;
}

/** The list of devices that can measure a temperature for a programme. */
export const temperatureSensors = {
  list: 'list',
  params: { object_type: [1889, 1890, 1891, 1892, 1893], system_type: [2000] },
};

const SensorGroupView = observer(function SensorGroupView(props: SensorGroupPage) {
  const { title, heading = title, holder, group, canReserve } = props;
  const calculations = [translate('Minimal'), translate('Average'), translate('Maximum')];
  return (
    <SettingsPage title={heading}>
      <Section title={translate('Termosensors')} look="card">
        <DeviceRow holder={holder} title={title} device={`${group}.sensor0`} {...temperatureSensors} />
        <DeviceRow
          holder={holder}
          title={`${translate('Additional')} ${title.toLowerCase()}`}
          device={`${group}.sensor1`}
          {...temperatureSensors}
        />
      </Section>
      <Section look="card">
        <NamedRow
          title={translate('Temperature calculation')}
          bound={bindProgramme(holder, `${group}.calc`)}
          names={canReserve ? [...calculations, translate('Reserving')] : calculations}
          id="programme.calc"
        />
      </Section>
    </SettingsPage>
  );
});

/** Lets the user choose one or two temperature sensors for a programme, and how their values are combined. */
export async function editSensorGroup(navigator: AppNavigator, group: SensorGroupPage): Promise<void> {
  await navigator.push(SensorGroupView, group, { title: group.heading ?? group.title });
}
