import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../controls/showRecord';
import { bind } from '../../core/bound';
import { kindCodeOf } from '../../core/model/kinds';
import { translate } from '../../core/texts/translate';
import { OptionRow } from '../../ui/rows/OptionRow';

const names = new Map([
  [417, 'Universal sensor'],
  [738, 'Power supply sensor'],
  [1441, 'Door sensor'],
  [1473, 'Level sensor'],
  [1537, 'Gas sensor'],
  [1665, 'Leak sensor'],
  [1697, 'Movement sensor'],
  [1761, 'Press sensor'],
  [1857, 'Smoke sensor'],
]);

/** What an input for any contact is told to take its sensor for. */
export const SensorTypeRow = observer(function SensorTypeRow({ holder }: HolderProps) {
  const bound = bind(
    () => {
      const code = kindCodeOf(holder.record, 'cloud_type', 'info.type.type');
      return code !== undefined && names.has(code) ? code : undefined;
    },
    (code) => void holder.change({ cloud_type: code }, 'send_parameters_to_3x_sensor', { pm_type: code }),
  );
  return (
    <OptionRow
      title={translate('Sensor type')}
      bound={bound}
      options={[...names].map(([value, name]) => ({ value, label: translate(name) }))}
      needsConnection
      id="device.type"
    />
  );
});
