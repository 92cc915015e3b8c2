import { observer } from 'mobx-react-lite';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { scheduleType } from '../../../core/model/old/kinds';
import { linkedRecord } from '../../../core/model/old/records/parse';
import { ScheduleProgrammeRecord } from '../../../core/model/old/records/programmes';
import { bindSwitchingByHand, setSwitchedDevice, setSwitchTimes } from '../../../core/objects/old/scheduleProgramme';
import { translate } from '../../../core/texts/translate';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { ChosenDevice } from '../parts/DeviceRow';
import { editWeek } from '../parts/editWeek';
import { FavoriteRow } from '../parts/FavoriteRow';
import { JournalSection } from '../parts/JournalSection';
import { StateHead } from '../parts/StateHead';

/** A programme that switches a device by a weekly schedule. */
export default observer(function ScheduleProgramme({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;

  const editTimes = async () => {
    const week = await editWeek(navigator, {
      title: translate('Schedule'),
      get week() {
        const { record } = holder;
        return record instanceof ScheduleProgrammeRecord ? record.weekSchedule : [];
      },
      slots: 48,
      brushes: [
        { value: 0, label: translate('Off'), colour: '#d8d8d8' },
        { value: 1, label: translate('On'), colour: '#579ad4' },
      ],
      initialValue: 1,
    });
    if (week) setSwitchTimes(holder, week);
  };
  return (
    <>
      <StateHead holder={holder} id="programme.state" />
      <Section title={translate('Global settings')} look="card">
        <SwitchRow
          title={translate('Manual mode')}
          bound={bindSwitchingByHand(holder)}
          needsConnection
          id="programme.manual"
        />
        <FavoriteRow holder={holder} />
        <Row
          title={translate('Schedule')}
          value={translate('Set up')}
          needsConnection
          onPress={() => void editTimes()}
          id="programme.schedule"
        />
        <AccessRow holder={holder} />
      </Section>
      <Section title={translate('Control device')} look="card">
        <ChosenDevice
          title={translate('Control device')}
          device={linkedRecord(record, 'config', 'automatic_device')}
          list="list_3x_automatic_device_objects"
          params={{ id_system: String(record.systemId), for_object_type: String(scheduleType) }}
          needsConnection
          onChoose={(device) => setSwitchedDevice(holder, device ?? undefined)}
          id="programme.device"
        />
      </Section>
      <JournalSection holder={holder} />
    </>
  );
});
