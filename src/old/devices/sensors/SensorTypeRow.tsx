import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bind } from '../../../core/bound';
import { inputSensors } from '../../../core/model/old/inputSensors';
import { kindCodeOf } from '../../../core/model/old/kinds';
import { translate } from '../../../core/texts/translate';
import { OptionRow } from '../../../ui/rows/OptionRow';

/** Chooses the type of the sensor that is connected to a universal contact input. */
export const SensorTypeRow = observer(function SensorTypeRow({ holder }: HolderProps) {
  const bound = bind(
    () => {
      const code = kindCodeOf(holder.record, 'cloud_type', 'info.type.type');
      return inputSensors.find(({ type }) => type === code)?.type;
    },
    (code) => void holder.change({ cloud_type: code }, 'send_parameters_to_3x_sensor', { pm_type: code }),
  );
  return (
    <OptionRow
      title={translate('Sensor type')}
      bound={bound}
      options={inputSensors.map(({ type, name }) => ({ value: type, label: translate(name) }))}
      needsConnection
      id="device.type"
    />
  );
});
