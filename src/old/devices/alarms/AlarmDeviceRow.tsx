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
  return (
    <ChosenDevice
      title={title}
      device={linkedRecord(record, 'config', role)}
      list="list_3x_automatic_device_objects"
      params={{ id_system: String(record.systemId), for_object_type: String(sensorReactionType) }}
      needsConnection
      hasSave
      onChoose={(device) => setAlarmDevice(holder, role, device)}
      id={`alarm.${role}`}
    />
  );
});
