import { observer } from 'mobx-react-lite';
import { pickRecord } from '../../controls/picker/pickRecord';
import type { HolderProps } from '../../controls/showRecord';
import type { JsonMap } from '../../core/json/json';
import { isKind, kindCodeOf, noControl } from '../../core/model/kinds';
import { deviceOf, type ProgrammeDevice } from '../../core/model/programmeSettings';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import { noControlRecord } from '../../core/model/records/parse';
import { changeProgramme } from '../../core/objects/programme';
import { translate } from '../../core/texts/translate';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';

interface DeviceRowProps extends HolderProps {
  title: string;
  device: ProgrammeDevice;
  /** Which devices can be chosen: a list of the old cabinet, and what narrows it beside the controller. */
  list: string;
  params?: JsonMap;
  /** It can also be said that nothing is to be controlled. */
  offersNoControl?: boolean;
}

/** The device that a programme uses for something, and the way to another one. */
export const DeviceRow = observer(function DeviceRow(props: DeviceRowProps) {
  const { holder, title, device, list, params, offersNoControl } = props;
  const navigator = useNavigator();
  const { record } = holder;
  const current = deviceOf(record, device);
  const choose = async () => {
    const chosen = await pickRecord(navigator, {
      list,
      params: { id_system: String(record.systemId), ...params },
      title,
      first: offersNoControl ? [noControlRecord()] : undefined,
      chosen: current && isReal(current) ? [current] : undefined,
      clear: current && translate('Use none'),
    });
    if (chosen) changeProgramme(holder, { [device]: chosen[0] ?? null });
  };
  return (
    <Row
      title={title}
      value={current?.name ?? translate('Select')}
      onPress={() => void choose()}
      id={`programme.${device}`}
    />
  );
});

/** Whether there is a device, and not only the word that none is to be controlled. */
export const isReal = (device: ObjectRecord | undefined): device is ObjectRecord =>
  !!device && kindCodeOf(device) !== noControl;

export const isRelay = (device: ObjectRecord | undefined) => !!device && isKind(device, 'actuator');
