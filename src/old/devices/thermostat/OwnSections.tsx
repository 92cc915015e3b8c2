import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { NamedRow } from '../parts/NamedRow';

const setting = (name: string) => ({ at: `config.${name}`, param: name, command: 'set_thermostat_modbus' });

/** The settings of the thermostat's screen. */
export const ScreenSection = observer(function ScreenSection({ holder }: HolderProps) {
  return (
    <Section title={translate('Экран')} look="card">
      <SwitchRow
        title={translate('Автоматически гасить экран')}
        bound={bindDevice(holder, { ...setting('display.auto'), type: 'boolean' })}
        needsConnection
        id="thermostat.screenOff"
      />
      <NumberRow
        title={translate('Время гашения экрана')}
        range={{ min: 5, max: 30, step: 1, unit: translate('sec') }}
        bound={bindDevice(holder, { ...setting('display.delay'), type: 'integer', missing: 0 })}
        needsConnection
        id="thermostat.screenTime"
      />
      <NumberRow
        title={translate('Яркость экрана')}
        range={{ min: 0, max: 100, step: 10, unit: '%' }}
        bound={bindDevice(holder, { ...setting('display.brightness'), type: 'integer', missing: 0 })}
        needsConnection
        id="thermostat.brightness"
      />
    </Section>
  );
});

const airAboveFloor = 2;

/** The standalone mode, in which the thermostat regulates the heat without a programme of the controller. */
export const StandaloneSection = observer(function StandaloneSection({ holder }: HolderProps) {
  const type = bindDevice(holder, { ...setting('sa_mode.type'), type: 'integer', missing: 0 });
  const period = bindDevice(holder, { ...setting('sa_mode.timings.period'), type: 'integer', missing: 0 });
  const minutes = { min: 1, step: 1, unit: translate('min') };
  return (
    <Section title={translate('Автономный режим')} look="card">
      <SwitchRow
        title={translate('Автономный режим активен')}
        bound={bindDevice(holder, { ...setting('sa_mode.enabled'), type: 'boolean' })}
        needsConnection
        id="thermostat.alone"
      />
      <NamedRow
        title={translate('Тип регулирования')}
        names={['По воздуху', 'По датчику пола', 'По воздуху с ограничением температуры пола'].map((name) =>
          translate(name),
        )}
        bound={type}
        id="thermostat.type"
      />
      <NumberRow
        title={translate('Период ПИД-регулятора')}
        range={{ ...minutes, max: 60 }}
        bound={period}
        needsConnection
        id="thermostat.period"
      />
      <NumberRow
        title={translate('Период включения при аварии')}
        range={{ ...minutes, max: Math.max(period.value!, 1) }}
        bound={bindDevice(holder, { ...setting('sa_mode.timings.on'), type: 'integer', missing: 0 })}
        needsConnection
        id="thermostat.emergencyTime"
      />
      <SwitchRow
        title={translate('Инверсия реле')}
        bound={bindDevice(holder, { ...setting('sa_mode.relay_inversion'), type: 'boolean' })}
        needsConnection
        id="thermostat.inversion"
      />
      {type.value === airAboveFloor && (
        <NumberRow
          title={translate('Ограничение температуры пола')}
          range={{ min: 10, max: 40, step: 1, decimals: 1, unit: '°C' }}
          bound={bindDevice(holder, { ...setting('sa_mode.floor_temp_limit'), type: 'number', missing: 0 })}
          needsConnection
          id="thermostat.floorLimit"
        />
      )}
    </Section>
  );
});
