import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bind } from '../../../core/bound';
import { readJsonPath } from '../../../core/json/read';
import { inputRanges } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { decodeCharacters } from '../../../core/texts/characters';
import { translate } from '../../../core/texts/translate';
import { OptionRow } from '../../../ui/rows/OptionRow';

interface InputType {
  name: string;
  /** The code of the connected sensor. */
  sensor: number;
  /** The code of the way in which the input reads the sensor. */
  input: number;
}

/** Chooses the type of the sensor that is connected to an input of a measuring block. */
export const InputTypeRow = observer(function InputTypeRow({ holder }: HolderProps) {
  const types = typesOf(holder.record);
  const set = (sensor: number) => {
    const input = types.find((type) => type.sensor === sensor)?.input;
    if (input === undefined) return;
    const values = { 'info.type.system_type': input, 'info.type.config_type': sensor, ...limitsOf(input) };
    void holder.change(values, 'send_parameters_to_3x_sensor', { sensor_config_type: sensor });
  };
  const bound = bind(() => {
    const sensor = readJsonPath(['info', 'type', 'config_type'], holder.record.json, 'integer');
    return types.find((type) => type.sensor === sensor)?.sensor;
  }, set);
  return (
    <OptionRow
      title={translate('Тип датчика')}
      bound={bound}
      options={types.map(({ name, sensor }) => ({ value: sensor, label: name }))}
      needsConnection
      id="device.type"
    />
  );
});

function typesOf({ json }: ObjectRecord): InputType[] {
  const types = (readJsonPath(['lk', 'config_types_list'], json, 'list') ?? []).flatMap((item) => {
    const name = readJsonPath(['name'], item, 'text');
    const sensor = readJsonPath(['config_type'], item, 'integer');
    const input = readJsonPath(['system_type'], item, 'integer');
    if (!name || sensor === undefined || input === undefined) return [];
    return [{ name: decodeCharacters(name), sensor, input }];
  });
  return types.sort((a, b) => a.input - b.input);
}

/** The limits that the controller sets for a new type of sensor: the ends of its range. */
function limitsOf(input: number) {
  const range = inputRanges[input];
  return range && { 'config.pm_min': range[0], 'config.pm_max': range[1] };
}
