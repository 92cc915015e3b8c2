import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { Section } from '../../../ui/rows/Section';
import { NamedRow } from '../parts/NamedRow';

const command = 'send_parameters_to_3x_sensor';
const filters = ['Отсутствует', 'Среднее арифметическое', 'Медианный фильтр', 'Скользящее среднее'];

/** How often a measuring block reads an input, and how it filters the readings. */
export const PollingSection = observer(function PollingSection({ holder }: HolderProps) {
  const period = bindDevice(holder, {
    at: 'config.read.period',
    type: 'integer',
    command,
    param: 'sensor_read_period',
    missing: 0,
  });
  const filter = bindDevice(holder, {
    at: 'config.read.filter',
    type: 'integer',
    command,
    param: 'sensor_read_filter',
    missing: 0,
  });
  return (
    <Section title={translate('Опрос')} look="card">
      <NumberRow
        title={translate('Период опроса')}
        bound={period}
        range={{ min: 15, max: 120, step: 15, unit: translate(' sec').trim() }}
        needsConnection
        id="device.period"
      />
      <NamedRow
        title={translate('Фильтрация')}
        bound={filter}
        names={filters.map((name) => translate(name))}
        needsConnection
        id="device.filter"
      />
    </Section>
  );
});
