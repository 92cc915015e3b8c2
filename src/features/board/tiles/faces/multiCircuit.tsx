import { untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { liveNumber } from '../../../../core/catalog/binding/metrics';
import { modeName } from '../../../../core/catalog/binding/modes';
import { objectStatus } from '../../../../core/catalog/binding/status';
import { relatedObject } from '../../../../core/catalog/binding/values';
import { isJsonMap } from '../../../../core/json/json';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { useViewSize } from '../../useViewSize';
import { useTileTextScale } from '../look';
import { multiCircuitCircuits, multiCircuitMode, multiCircuitModes } from '../presets';
import { type Face, type TileView, useTile } from '../tile';
import { TileModes } from '../TileModes';
import { StatusFrame, ValueBlock, ValueRow, ValueText, writeValue } from '../values';
import styles from './multiCircuit.module.css';

/** A heating programme with several circuits: its mode, and how many circuits are active. */
const MultiCircuitFace = observer(function MultiCircuitFace({ object, preset, width }: TileView) {
  // With large letters, the modes leave no room beside them.
  const isStacked = width - 36 < 274 * useTileTextScale();
  if (preset.id === multiCircuitMode)
    return (
      <StatusFrame>
        <div className={styles.body}>
          <ValueText value={modeName(object, object.valueAt('dashboard.mode.current'))} size={16} />
          <Activity isNarrow />
        </div>
      </StatusFrame>
    );
  const modes = (
    <div className={styles.modes}>
      <TileModes kind="programme" />
    </div>
  );
  if (preset.id === multiCircuitModes)
    return (
      <StatusFrame>
        <div className={styles.body} data-stacked={isStacked || undefined}>
          {modes}
          <Activity />
        </div>
      </StatusFrame>
    );
  return (
    <StatusFrame>
      <Cascade />
      <Activity hasSeparator={preset.id === multiCircuitCircuits} />
      {modes}
      <Circuits />
    </StatusFrame>
  );
});

export const face: Face = { View: MultiCircuitFace, isSmall: (preset) => preset === multiCircuitModes };

const circuitIds = (object: CloudObject): readonly number[] => {
  const ids = object.valueAt('dashboard.children');
  return Array.isArray(ids) ? ids.map(Number) : [];
};

const maxDots = 12;

interface ActivityProps {
  isNarrow?: boolean;
  hasSeparator?: boolean;
}

/** A dot for each circuit, lit for each active one, and their numbers. */
const Activity = observer(function Activity({ isNarrow, hasSeparator }: ActivityProps) {
  const { object } = useTile();
  const { length } = circuitIds(object);
  const activeCount = liveNumber(object, 'dashboard.statistic.active');
  const separatorTemperature = hasSeparator ? liveNumber(object, 'dashboard.sensors.hydraulic_separator') : undefined;
  return (
    <div className={styles.activity} data-narrow={isNarrow || undefined}>
      <div className={styles.dots}>
        {Array.from({ length: Math.min(length, maxDots) }, (_, at) => (
          <span key={at} data-lit={(activeCount !== undefined && at < activeCount) || undefined} />
        ))}
      </div>
      <p>
        {separatorTemperature !== undefined &&
          `${catalogText('app.legendHydro')} ${writeValue(separatorTemperature.toFixed(1))}° · `}
        {length > 0 && activeCount !== undefined ? `${Math.trunc(activeCount)} / ${length}` : '—'}
      </p>
    </div>
  );
});

/** The temperatures of a cascade of boilers. */
const Cascade = observer(function Cascade() {
  const { object } = useTile();
  if (!isJsonMap(object.valueAt('dashboard.cascade'))) return null;
  const read = (path: string) => liveNumber(object, `dashboard.cascade.${path}`)?.toFixed(1);
  return (
    <div className={styles.body}>
      <ValueRow>
        <ValueBlock value={read('actual')} unit="°C" size={22} caption={catalogText('app.widgetCascadeActual')} />
        <ValueBlock
          value={read('setpoint.value')}
          unit="°C"
          size={22}
          caption={catalogText('app.widgetCascadeTarget')}
        />
      </ValueRow>
    </div>
  );
});

/** The circuits, as many as fit, and the number of the others. */
const Circuits = observer(function Circuits() {
  const { object, isCramped } = useTile();
  const list = useRef<HTMLUListElement>(null);
  const { height } = useViewSize(list);
  const textScale = useTileTextScale();
  const ids = circuitIds(object);
  // Untracked, since the lookup reads every circuit, but an update should redraw only that circuit's cell.
  const circuits = untracked(() => ids.flatMap((id) => relatedObject(object, id) ?? []));
  const columns = isCramped && height >= (23 * textScale + 16) * 2 ? 2 : 4;
  const cellCount = columns * Math.floor(height / (23.2 * textScale + 6));
  const shownCircuits = circuits.length > cellCount ? circuits.slice(0, Math.max(cellCount - 1, 0)) : circuits;
  return (
    <ul ref={list} className={styles.circuits} style={{ '--across': columns }}>
      {shownCircuits.map((circuit, at) => (
        <Circuit key={at} circuit={circuit} />
      ))}
      {shownCircuits !== circuits && <li className={styles.more}>+{circuits.length - shownCircuits.length}</li>}
    </ul>
  );
});

const Circuit = observer(function Circuit({ circuit }: { circuit: CloudObject }) {
  const actual = liveNumber(circuit, 'dashboard.actual');
  return (
    <li>
      <div className={styles.circuit}>
        <span>{circuit.name}</span>
        <strong>{actual === undefined ? objectStatus(circuit).label : `${writeValue(actual.toFixed(1))}°`}</strong>
      </div>
    </li>
  );
});
