import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { sensorReactionType } from '../../../core/model/old/kinds';
import { linkedRecord } from '../../../core/model/old/records/parse';
import { ChosenDevice } from '../parts/DeviceRow';
import { type DeviceRole, setAlarmDevice } from './alarmProgramme';

interface AlarmDeviceRowProps extends HolderProps {
  title: string;
  role: DeviceRole;
}

/** Chooses the device that a programme switches in an alarm, from those of its controller. */
export const AlarmDeviceRow = observer(function AlarmDeviceRow({ holder, title, role }: AlarmDeviceRowProps) {
  const { record } = holder;
  const device = linkedRecord(record, 'config', role);
  return (
    <ChosenDevice
      title={title}
      device={device}
      list="list_3x_automatic_device_objects"
      params={{ id_system: String(record.systemId), for_object_type: String(sensorReactionType) }}
      needsConnection
      hasSave
      // Another phone may have chosen another device since the page opened, and "Save" without a change must keep it.
      onChoose={(chosen) => chosen?.id !== device?.id && setAlarmDevice(holder, role, chosen)}
      id={`alarm.${role}`}
    />
  );
});
