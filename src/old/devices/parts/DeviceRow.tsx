import { observer } from 'mobx-react-lite';
import { pickRecord } from '../../../controls/old/pickRecord';
import type { HolderProps } from '../../../controls/showRecord';
import type { JsonMap } from '../../../core/json/json';
import { isKind, kindCodeOf, noControl } from '../../../core/model/kinds';
import { deviceOf, type ProgrammeDevice } from '../../../core/model/programmeSettings';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { noControlRecord } from '../../../core/model/records/parse';
import { changeProgramme } from '../../../core/objects/programme';
import { translate } from '../../../core/texts/translate';
import type { Help } from '../../../ui/basics/explain';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';

interface Choice {
  title: string;
  help?: Help;
  /** Which devices can be chosen: a list of the old cabinet, and what narrows it. */
  list: string;
  params?: JsonMap;
  emptyText?: string;
  /** It can also be said that nothing is to be controlled. */
  offersNoControl?: boolean;
  /** What can be chosen besides, though no list has it. */
  first?: readonly ObjectRecord[];
  needsConnection?: boolean;
}

interface ChosenDeviceProps extends Choice {
  device?: ObjectRecord;
  onChoose: (device: ObjectRecord | null) => void;
  id: string;
}

/** A device that is used for something, and the way to another one. */
export const ChosenDevice = observer(function ChosenDevice(props: ChosenDeviceProps) {
  const { title, help, device, list, params, emptyText, needsConnection, onChoose, id } = props;
  const { offersNoControl, first = offersNoControl ? [noControlRecord()] : undefined } = props;
  const navigator = useNavigator();
  const choose = async () => {
    const chosen = await pickRecord(navigator, {
      list,
      params,
      title,
      emptyText,
      first,
      chosen: device && [isReal(device) ? device : noControlRecord()],
      clear: device && translate('Use none'),
    });
    if (chosen) onChoose(chosen[0] ?? null);
  };
  return (
    <Row
      title={title}
      help={help}
      value={device?.name ?? translate('Select')}
      needsConnection={needsConnection}
      onPress={() => void choose()}
      id={id}
    />
  );
});

interface DeviceRowProps extends HolderProps, Choice {
  device: ProgrammeDevice;
}

/** The device that a programme uses for something: one of its own controller. */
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

/** Whether there is a device, and not only the word that none is to be controlled. */
export const isReal = (device: ObjectRecord | undefined): device is ObjectRecord =>
  !!device && kindCodeOf(device) !== noControl;

export const isRelay = (device: ObjectRecord | undefined) => !!device && isKind(device, 'actuator');
