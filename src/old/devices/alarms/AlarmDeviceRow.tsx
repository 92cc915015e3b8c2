import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { linkedRecord } from '../../../core/model/records/parse';
import { ChosenDevice } from '../parts/DeviceRow';
import { type AlarmDevice, setAlarmDevice } from './alarmProgramme';

interface AlarmDeviceRowProps extends HolderProps {
  title: string;
  place: AlarmDevice;
}

/** Chooses the device that a programme switches in an alarm, from those of its controller. */
export const AlarmDeviceRow = observer(function AlarmDeviceRow({ holder, title, place }: AlarmDeviceRowProps) {
  const { record } = holder;
  return (
    <ChosenDevice
      title={title}
      device={linkedRecord(record, 'config', place)}
      list="list_3x_automatic_device_objects"
      params={{ id_system: String(record.systemId), for_object_type: '32771' }}
      needsConnection
      onChoose={(device) => setAlarmDevice(holder, place, device)}
      id={`alarm.${place}`}
    />
  );
});
