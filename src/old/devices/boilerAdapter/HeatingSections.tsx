import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import { translate } from '../../../core/texts/translate';
import { writeDecimal } from '../../../ui/fields/number';
import { Section } from '../../../ui/rows/Section';
import { CurveRow } from '../curve/CurveRow';
import { EditedNumberRow } from '../parts/EditedNumberRow';
import { Warning } from '../parts/Warning';
import styles from './boilerAdapter.module.css';
import { LimitsRow } from './LimitsRow';
import { bindNumber, isLedByController } from './setting';

const degrees = { min: 0, max: 100, step: 1, unit: '°' };
const percent = { min: 0, max: 100, step: 1, unit: '%' };
const bar = { min: 0.1, max: 5, step: 0.1, unit: '' };

/** The burner's maximum modulation, and the temperature that is kept in case of a malfunction. */
export const BurnerSections = observer(function BurnerSections({ holder }: HolderProps) {
  return (
    <>
      <Section title={translate('Modulation level')} look="card">
        <EditedNumberRow
          title={translate('Maximum modulation level')}
          heading={translate('Modulation level')}
          about={translate('boiler.modulation.about')}
          colouring="greenGrey"
          range={percent}
          bound={bindNumber(holder, 'flame', { staleSnapshots: 1, missing: 100 })}
          needsConnection
          id="boiler.modulation"
        />
      </Section>
      <Section title={translate('Heating')} look="card">
        <EditedNumberRow
          title={translate('Malfunction Temperature')}
          heading={translate('Temperature')}
          range={degrees}
          bound={bindNumber(holder, 'crash_temperature', { staleSnapshots: 1 })}
          needsConnection
          id="boiler.failure"
        />
      </Section>
    </>
  );
});

/** The limits of the coolant temperature, beside those built into the boiler. */
export const CoolantSection = observer(function CoolantSection({ holder }: HolderProps) {
  const { record } = holder;
  if (!(record instanceof BoilerAdapterRecord)) return null;
  const boilerLimit = (end: 'min' | 'max') =>
    readJsonPath(['state', `boiler_ch1_actual_agent_limit_${end}`], record.json, 'number');
  const [boilerMin, boilerMax] = [boilerLimit('min'), boilerLimit('max')];
  const { channel1MinTemperature: min = Infinity, channel1MaxTemperature: max = -Infinity } = record;
  const isBeyond = (boilerMin !== undefined && min < boilerMin) || (boilerMax !== undefined && max > boilerMax);
  return (
    <Section title={translate('Coolan body')} look="card">
      {isBeyond && <Warning text={translate('boiler.limits.differ')} />}
      <LimitsRow
        holder={holder}
        title={translate('First circuit')}
        keys={['channel_1_min_temperature', 'channel_1_max_temperature']}
        range={degrees}
        id="boiler.coolantLimits"
      />
      {(boilerMin ?? boilerMax) !== undefined && (
        <div className={styles.ownLimits}>
          {boilerMin !== undefined && <p>{`${translate('Котел минимум')}: ${writeDecimal(boilerMin)}°C`}</p>}
          {boilerMax !== undefined && <p>{`${translate('Котел максимум')}: ${writeDecimal(boilerMax)}°C`}</p>}
        </div>
      )}
    </Section>
  );
});

export const PressureSection = observer(function PressureSection({ holder }: HolderProps) {
  const title = translate('Pressure');
  return (
    <Section title={title} look="card">
      <LimitsRow
        holder={holder}
        title={title}
        keys={['press_min', 'press_max']}
        range={bar}
        scaleEnd={4.9}
        id="boiler.pressure"
      />
    </Section>
  );
});

/** The boiler's own heating curve. Newer controllers have curves of their own instead. */
export const CurveSection = observer(function CurveSection({ holder }: HolderProps) {
  if (isLedByController(holder.record)) return null;
  return (
    <Section title={translate('PZA curve')} look="card">
      <CurveRow
        bound={bindNumber(holder, 'pza_curve_number', { staleSnapshots: 1 })}
        needsConnection
        id="boiler.curve"
      />
    </Section>
  );
});
