import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { DeviceRecord } from '../../../core/model/old/records/devices';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { OptionRow } from '../../../ui/rows/OptionRow';
import { Section } from '../../../ui/rows/Section';

const command = 'send_parameters_to_3x_sensor';
const manualInput = 0;
const channels = [1, 2, 3, 4, 5, 6, 7, 8];

/**
 * The cold junction of a thermocouple, which measures only the difference between its two ends. The temperature of the
 * cold end comes from another input of the block, or from the user.
 */
export const ColdJunction = observer(function ColdJunction({ holder }: HolderProps) {
  const { record } = holder;
  const ownChannel = record instanceof DeviceRecord ? record.channelIndex : undefined;
  const channel = bindDevice(holder, {
    at: 'config.cold_side.channel_num',
    type: 'integer',
    command,
    param: (number) => ({ sensor_cold_side_conf: { channel_num: String(number) } }),
    missing: manualInput,
  });
  const temperature = bindDevice(holder, {
    at: 'config.cold_side.value',
    type: 'number',
    command,
    param: 'sensor_cold_side_conf.value',
    missing: 0,
  });
  const title = translate('Температура холодного спая');
  const options = [
    { value: manualInput, label: translate('Вручную') },
    ...channels
      .filter((number) => number !== ownChannel)
      .map((value) => ({ value, label: translate('Канал {}', value) })),
  ];
  return (
    <Section title={title} look="card">
      <OptionRow
        title={translate('Датчик температуры')}
        bound={channel}
        options={options}
        needsConnection
        id="device.coldSide.channel"
      />
      {channel.value === manualInput && (
        <NumberRow
          title={title}
          bound={temperature}
          range={{ min: -1000, max: 1000, step: 1, decimals: 1 }}
          needsConnection
          id="device.coldSide.value"
        />
      )}
    </Section>
  );
});
