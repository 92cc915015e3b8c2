import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { liveNumber } from '../../../../core/catalog/binding/metrics';
import { objectUnit, readingText } from '../../../../core/catalog/binding/status';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { translate } from '../../../../core/texts/translate';
import { energyDetails, energyFlow, energyMonth, energyPower, energyReading } from '../presets';
import { Ring } from '../Ring';
import { type Face, type TileView, useTile } from '../tile';
import { FaceRow, StatusFrame, ValueBlock, ValueText, writeValue } from '../values';
import styles from './energy.module.css';

/** An electricity meter: its reading, the current power, and the month's consumption. */
const EnergyFace = observer(function EnergyFace({ preset, widget }: TileView) {
  return <StatusFrame>{bodies(widget.phases === 3)[preset.id]}</StatusFrame>;
});

export const face: Face = { View: EnergyFace, isPlain: true };

const bodies = (hasPhases: boolean): Readonly<Record<number, ReactNode>> => ({
  [energyReading]: (
    <FaceRow>
      <Reading />
    </FaceRow>
  ),
  [energyFlow]: (
    <FaceRow>
      <Reading />
      <Flow hasPhases={hasPhases} />
    </FaceRow>
  ),
  [energyDetails]: (
    <>
      <ReadingAndPower hasPhases={hasPhases} />
      {hasPhases ? <Phases /> : <SinglePhase />}
    </>
  ),
  [energyMonth]: (
    <>
      <div className={styles.head}>
        <Reading />
      </div>
      <Month />
    </>
  ),
  [energyPower]: <ReadingAndPower hasPhases={hasPhases} />,
});

const phases = ['A', 'B', 'C'];

const quantities = {
  power: { caption: 'overview.power', unit: 'units.kilowatt', decimals: 2 },
  voltage: { caption: 'overview.voltage', unit: 'units.v', decimals: 1 },
  current: { caption: 'app.current', unit: 'units.a', decimals: 2 },
};
type Quantity = keyof typeof quantities;

const phaseText = (object: CloudObject, kind: Quantity, phase = 'A') =>
  liveNumber(object, `dashboard.phases.${phase.toLowerCase()}.${kind}`)?.toFixed(quantities[kind].decimals);

/** The total power of all phases, or the power of the only one. */
const powerText = (object: CloudObject, hasPhases: boolean) =>
  hasPhases ? liveNumber(object, 'dashboard.total_power')?.toFixed(2) : phaseText(object, 'power');

const energyUnit = (object: CloudObject) => objectUnit(object) || catalogText('units.kwh');

const Reading = observer(function Reading() {
  const { object } = useTile();
  return (
    <ValueBlock
      value={readingText(object)}
      unit={energyUnit(object)}
      size={22}
      caption={catalogText('app.tileEnergy')}
      id="tile.energy.reading"
    />
  );
});

/** The reading, with the current power at the other edge, or below it if texts are large. */
const ReadingAndPower = observer(function ReadingAndPower({ hasPhases }: { hasPhases: boolean }) {
  const { object, isCramped } = useTile();
  return (
    <div className={styles.head} data-cramped={isCramped || undefined}>
      <Reading />
      <div className={styles.main}>
        <ValueBlock
          value={powerText(object, hasPhases)}
          unit={catalogText('units.kilowatt')}
          size={16}
          caption={catalogText(hasPhases ? 'overview.powerTotal' : 'overview.power')}
          id="tile.energy.total"
        />
      </div>
    </div>
  );
});

/** A narrow row: the power of all phases and of each, or power, voltage and current of the only one. */
const Flow = observer(function Flow({ hasPhases }: { hasPhases: boolean }) {
  const { object } = useTile();
  const values = hasPhases
    ? phases.map((phase) => [catalogText(`overview.phase${phase}`), phaseText(object, 'power', phase)] as const)
    : (['voltage', 'current'] as const).map(
        (kind) => [catalogText(quantities[kind].unit), phaseText(object, kind)] as const,
      );
  const powerCaption = hasPhases ? translate('Total') : catalogText('units.kilowatt');
  return (
    <div className={styles.flow}>
      <div className={styles.main}>
        <ValueBlock value={powerText(object, hasPhases)} size={16} caption={powerCaption} />
      </div>
      {values.map(([caption, value]) => (
        <ValueBlock key={caption} value={value} size={16} caption={caption} />
      ))}
    </div>
  );
});

const Phases = observer(function Phases() {
  const { object } = useTile();
  return (
    <table className={styles.phases} data-testid="tile.energy.phases">
      <thead>
        <tr>
          <td />
          {phases.map((phase) => (
            <th key={phase} scope="col">
              {catalogText(`overview.phase${phase}`)}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {(['power', 'voltage'] as const).map((kind) => (
          <tr key={kind}>
            <th scope="row">
              {catalogText(quantities[kind].caption)}, {catalogText(quantities[kind].unit)}
            </th>
            {phases.map((phase) => (
              <td key={phase}>
                <ValueText value={phaseText(object, kind, phase)} size={16} isCentred />
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
});

/** Power, voltage and current of the only phase, below each other. */
const SinglePhase = observer(function SinglePhase() {
  const { object } = useTile();
  return (
    <dl className={styles.list}>
      {(['power', 'voltage', 'current'] as const).map((kind) => (
        <div key={kind}>
          <dt>{catalogText(quantities[kind].caption)}</dt>
          <dd>
            <ValueText value={phaseText(object, kind)} unit={catalogText(quantities[kind].unit)} size={16} />
          </dd>
        </div>
      ))}
    </dl>
  );
});

/** The month's consumption, and its percentage of the limit that the user has set. */
const Month = observer(function Month() {
  const { object, isCramped } = useTile();
  const monthExpense = liveNumber(object, 'dashboard.month_expense');
  const isLimited = object.valueAt('settings.notifications.monthly.enabled') === true;
  const monthLimit = isLimited ? (liveNumber(object, 'settings.notifications.monthly.max') ?? 0) : 0;
  const percent = monthExpense !== undefined && monthLimit > 0 ? (100 * monthExpense) / monthLimit : undefined;
  const unit = energyUnit(object);
  return (
    <div className={styles.month} data-cramped={isCramped || undefined}>
      <div className={styles.ring} data-testid="tile.energy.month-ring">
        <Ring percent={percent} colour={percent !== undefined && percent > 100 ? 'var(--bad)' : undefined}>
          <ValueText value={percent?.toFixed(0)} unit="%" size={22} isCentred />
        </Ring>
      </div>
      <ValueBlock
        value={monthExpense?.toFixed(2)}
        unit={unit}
        size={22}
        caption={
          monthLimit > 0
            ? translate('of {} {}', writeValue(monthLimit.toFixed(0)), unit)
            : catalogText('overview.monthExpense')
        }
        id="tile.energy.month"
      />
    </div>
  );
});
