import { observer } from 'mobx-react-lite';
import { pickRecord } from '../../../controls/old/pickRecord';
import type { HolderProps } from '../../../controls/old/showRecord';
import type { JsonMap } from '../../../core/json/json';
import { isKind, kindCodeOf, noDeviceType } from '../../../core/model/old/kinds';
import { deviceOf, type ProgrammeDevice } from '../../../core/model/old/programmeSettings';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { noControlRecord } from '../../../core/model/old/records/parse';
import { changeProgramme } from '../../../core/objects/old/programme';
import { translate } from '../../../core/texts/translate';
import type { Help } from '../../../ui/basics/explain';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';

interface DeviceChoice {
  title: string;
  help?: Help;
  /** The old-cabinet list that the devices come from, narrowed by `params`. */
  list: string;
  params?: JsonMap;
  emptyText?: string;
  /** Choices that the list doesn't have, shown above it, such as `noControlRecord`. */
  specialChoices?: readonly ObjectRecord[];
  needsConnection?: boolean;
  /** Whether the choice needs "Save". */
  hasSave?: boolean;
}

interface ChosenDeviceProps extends DeviceChoice {
  device?: ObjectRecord;
  onChoose: (device: ObjectRecord | null) => void;
  id: string;
}

/** Shows the chosen device, and lets the user choose another one. */
export const ChosenDevice = observer(function ChosenDevice(props: ChosenDeviceProps) {
  const { title, help, device, list, params, emptyText, specialChoices, needsConnection, hasSave, onChoose, id } =
    props;
  const navigator = useNavigator();
  const pickDevice = async () => {
    const pickedDevices = await pickRecord(navigator, {
      list,
      params,
      emptyText,
      topRecords: specialChoices,
      hasSave,
      chosen: device && [isRealDevice(device) ? device : noControlRecord()],
      clearLabel: device && translate('Use none'),
    });
    if (pickedDevices) onChoose(pickedDevices[0] ?? null);
  };
  return (
    <Row
      title={title}
      help={help}
      value={device?.name ?? translate('Select')}
      needsConnection={needsConnection}
      onPress={() => void pickDevice()}
      id={id}
    />
  );
});

interface DeviceRowProps extends HolderProps, DeviceChoice {
  device: ProgrammeDevice;
}

/** Chooses a device that a programme uses, from those of its controller. */
export const DeviceRow = observer(function DeviceRow({ holder, device, params, ...choice }: DeviceRowProps) {
  const { record } = holder;
  return (
    <ChosenDevice
      {...choice}
      device={deviceOf(record, device)}
      params={{ id_system: String(record.systemId), ...params }}
      onChoose={(chosen) => changeProgramme(holder, { [device]: chosen })}
      id={`programme.${device}`}
    />
  );
});

/** Whether this is a device, and not the placeholder that says that none is to be controlled. */
export const isRealDevice = (device: ObjectRecord | undefined): device is ObjectRecord =>
  !!device && kindCodeOf(device) !== noDeviceType;

export const isRelay = (device: ObjectRecord | undefined) => !!device && isKind(device, 'actuator');
