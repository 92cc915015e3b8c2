import { observer } from 'mobx-react-lite';
import {
  activeFaults,
  buderusKind,
  type BuderusKind,
  buderusText,
  burnerText,
  isReporting,
  numberAt,
  runtimeText,
} from '../../../../../core/catalog/binding/buderus/modules';
import { heatSources, modulationText, moduleSummary } from '../../../../../core/catalog/binding/buderus/overview';
import { objectStatus } from '../../../../../core/catalog/binding/status';
import type { CloudObject } from '../../../../../core/objects/cloudObject';
import { catalogText } from '../../../../../core/texts/catalogTexts';
import { buderusWide } from '../../presets';
import { type TileView, useTile } from '../../tile';
import { FaceRow, StatusFrame, ValueBlock, ValueRow, writeValue } from '../../values';
import styles from './buderus.module.css';
import { HeatSources } from './HeatSources';

interface Reading {
  caption: string;
  value?: number;
  target?: number;
  isPercent?: boolean;
}

/** The readings of each kind of module. Value and target are below `path` in "dashboard". */
const readingPaths: Partial<Record<BuderusKind, readonly [caption: string, path: string, isPercent?: boolean][]>> = {
  adapter: [
    ['Outside', 'outside'],
    ['InstallationSupply', 'supply'],
  ],
  boiler: [
    ['Supply', 'supply'],
    ['Modulation', 'burner.modulation', true],
  ],
  dhw: [['Dhw', 'dhw']],
  circuit: [
    ['Supply', 'supply'],
    ['Room', 'room'],
  ],
  fm458: [
    ['Supply', 'supply'],
    ['Return', 'return'],
  ],
  fm447: [
    ['Supply', 'supply'],
    ['Return', 'return'],
  ],
};

function readingsOf(object: CloudObject, kind: BuderusKind): readonly Reading[] {
  const readings = (readingPaths[kind] ?? []).map(([caption, path, isPercent]) => ({
    caption: buderusText(caption),
    value: numberAt(object, `dashboard.${path}.${path === 'outside' ? 'raw' : 'actual'}`),
    target: numberAt(object, `dashboard.${path}.setpoint`),
    isPercent,
  }));
  // Not every heating circuit measures its room.
  return kind === 'circuit' && readings[1]?.value === undefined ? readings.slice(0, 1) : readings;
}

/** The reading whose target counts: in a heating circuit the room's temperature, if there is one. */
const mainReadingOf = (readings: readonly Reading[], kind: BuderusKind) =>
  kind === 'circuit' ? readings.at(-1) : readings[0];

const targetCaption = () => catalogText('controllers.widgets.circuit.target');

function withTarget(readings: readonly Reading[], kind: BuderusKind): readonly Reading[] {
  if (kind === 'adapter') return readings;
  const target = { caption: targetCaption(), value: mainReadingOf(readings, kind)?.target };
  return kind === 'boiler' ? readings.toSpliced(1, 0, target) : [...readings, target];
}

/** A single module: its fault or activity, and its temperatures. */
export const Module = observer(function Module({ object, preset, columns, rows }: TileView) {
  const kind = buderusKind(object.type);
  if (!kind) return <StatusFrame />;
  const [fault] = isReporting(object) ? activeFaults(object) : [];
  const activity = fault ?? (isReporting(object) ? activityText(object, kind) : '');
  const readings = readingsOf(object, kind);
  const isBesideChart = kind === 'adapter' && preset.id === buderusWide;
  const shownReadings = isBesideChart ? readings.slice(0, 1) : withTarget(readings, kind);
  return (
    <div className={styles.face} data-faulty={!!fault || undefined}>
      <StatusFrame status={activity || objectStatus(object).label}>
        {columns === 1 ? (
          <SingleReading reading={mainReadingOf(readings, kind)} />
        ) : (
          <>
            <div className={styles.values}>
              <ValueRow>
                {shownReadings.map((reading) => (
                  <Value key={reading.caption} {...reading} size={26} />
                ))}
              </ValueRow>
              {(kind === 'circuit' || kind === 'dhw') && <Modes kind={kind} />}
            </div>
            {rows > 1 && kind === 'fm458' && <HeatSources sources={heatSources(object, [object])} />}
            {rows > 1 && kind === 'boiler' && <Burner />}
          </>
        )}
      </StatusFrame>
    </div>
  );
});

/** A reading with its target in the caption, for narrow tiles. */
const SingleReading = observer(function SingleReading({ reading }: { reading: Reading | undefined }) {
  const target = reading?.target === undefined ? '' : `${targetCaption()} ${writeValue(reading.target.toFixed(1))}°`;
  return <FaceRow>{reading && <Value {...reading} caption={target || reading.caption} size={28} />}</FaceRow>;
});

const activityText = (object: CloudObject, kind: BuderusKind) =>
  kind === 'boiler' ? burnerText(object) + modulationText(object, (value) => value.toFixed(0)) : moduleSummary(object);

const Value = ({ caption, value, isPercent, size }: Reading & { size: number }) => (
  <ValueBlock value={value?.toFixed(isPercent ? 0 : 1)} unit={isPercent ? '%' : '°'} size={size} caption={caption} />
);

const modes = {
  circuit: ['CircuitMode0', 'CircuitMode1', 'CircuitMode2'],
  dhw: ['On', 'Off', 'FlagAuto'],
};

/** The mode, which is set on the module's own controller. */
const Modes = observer(function Modes({ kind }: { kind: keyof typeof modes }) {
  const mode = numberAt(useTile().object, 'settings.mode');
  return (
    <ul className={styles.modes}>
      {modes[kind].map((text, code) => (
        <li key={text} aria-current={code === mode || undefined}>
          {buderusText(text)}
        </li>
      ))}
    </ul>
  );
});

/** The temperatures and counters of a burner. */
const Burner = observer(function Burner() {
  const { object } = useTile();
  const read = (path: string) => numberAt(object, `dashboard.${path}`);
  const degrees = (path: string) => `${writeValue(read(path)?.toString())}°`;
  const lines = [
    ['BurnerCoolant', `${degrees('burner.coolant.raraz')} / ${degrees('burner.coolant.stop')}`],
    ['Flue', degrees('flue.temperature')],
    ['RuntimeShort', runtimeText(object, 'dashboard.burner.counters.first.runtime')],
    ['StartsShort', writeValue(String(read('burner.counters.first.starts') ?? 0))],
  ] as const;
  return (
    <ul className={styles.burner}>
      {lines.map(([caption, value]) => (
        <li key={caption}>
          {buderusText(caption)}: {value}
        </li>
      ))}
    </ul>
  );
});
