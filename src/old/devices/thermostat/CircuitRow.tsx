import { observer } from 'mobx-react-lite';
import { pickRecord } from '../../../controls/old/pickRecord';
import type { HolderProps } from '../../../controls/old/showRecord';
import { circuitIcon, circuitsProgramme, kindName } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { linkedRecord, linkedRecords } from '../../../core/model/old/records/parse';
import { translate } from '../../../core/texts/translate';
import { pickOption } from '../../../ui/choices/pickOption';
import { Row } from '../../../ui/rows/Row';
import { useServices } from '../../../ui/services';
import { sensorCommand } from '../parts/sensorSetting';

interface CircuitRowProps extends HolderProps {
  title: string;
  slot: 'prog_therm' | 'second_prog_therm';
}

/** Chooses the heating circuit that a thermostat works for: first the programme, then one of its circuits. */
export const CircuitRow = observer(function CircuitRow({ holder, title, slot }: CircuitRowProps) {
  const { app, navigator } = useServices();
  const { record } = holder;
  const circuit = linkedRecord(record, 'config', slot);
  const assignCircuit = (chosen: ObjectRecord | undefined) => {
    const params = { [`${slot}_id`]: chosen?.id ?? -1 };
    void holder.change({ [`config.${slot}`]: chosen?.json ?? null }, sensorCommand(record), params);
  };
  const pickCircuit = async () => {
    const programmes = await pickRecord(navigator, {
      list: 'list',
      params: { id_system: String(record.systemId), object_type: String(circuitsProgramme) },
      title: translate('Выберите программу'),
    });
    const programme = programmes?.[0];
    if (!programme) return;
    const circuits = linkedRecords(programme, 'lk', 'childs_list') ?? [];
    if (!circuits.length && !circuit)
      return app.notices.show({ title: translate('Circuits are not added'), tone: 'neutral' });
    const options = circuits.map((one) => ({
      value: one.id,
      label: one.name,
      description: kindName(one),
      icon: circuitIcon(one),
    }));
    const id = await pickOption<number | null>(navigator, {
      title: programme.name,
      options: circuit ? [{ value: null, label: translate('Use none') }, ...options] : options,
      value: circuit?.id,
    });
    if (id !== undefined) assignCircuit(circuits.find((one) => one.id === id));
  };
  return (
    <Row
      title={title}
      value={circuit?.name}
      needsConnection
      onPress={() => void pickCircuit()}
      id={`thermostat.${slot}`}
    />
  );
});
