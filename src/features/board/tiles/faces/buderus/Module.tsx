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
import { ValueText, writeValue } from '../../values';
import styles from './buderus.module.css';
import { HeatSources } from './HeatSources';
import { Body, Line, Reading } from './lines';

type ModuleKind = Exclude<BuderusKind, 'block'>;

/** A value below "dashboard". Each section has its target as "setpoint". */
interface ModuleReading {
  caption: () => string;
  section: string;
  member: 'actual' | 'raw' | 'setpoint';
  isPercent?: boolean;
}

const actual = (text: string, section: string): ModuleReading => ({
  caption: () => buderusText(text),
  section,
  member: 'actual',
});
const targetCaption = () => catalogText('controllers.widgets.circuit.target');
const targetOf = ({ section }: ModuleReading): ModuleReading => ({
  caption: targetCaption,
  section,
  member: 'setpoint',
});

const outside: ModuleReading = { ...actual('Outside', 'outside'), member: 'raw' };
const supply = actual('Supply', 'supply');
const room = actual('Room', 'room');
const hotWater = actual('Dhw', 'dhw');
const modulation: ModuleReading = { ...actual('Modulation', 'burner.modulation'), isPercent: true };

interface ModuleReadings {
  /** Shown alone in narrow tiles. */
  main: ModuleReading;
  all: readonly ModuleReading[];
}

const supplyAndReturn: ModuleReadings = { main: supply, all: [supply, actual('Return', 'return'), targetOf(supply)] };

const moduleReadings: Readonly<Record<ModuleKind, ModuleReadings>> = {
  adapter: { main: outside, all: [outside, actual('InstallationSupply', 'supply')] },
  boiler: { main: supply, all: [supply, targetOf(supply), modulation] },
  dhw: { main: hotWater, all: [hotWater, targetOf(hotWater)] },
  circuit: { main: room, all: [supply, room, targetOf(room)] },
  fm458: supplyAndReturn,
  fm447: supplyAndReturn,
};

/** The readings of a heating circuit that doesn't measure its room. */
const circuitWithoutRoom: ModuleReadings = { main: supply, all: [supply, targetOf(supply)] };

const readingValue = (object: CloudObject, { section, member }: ModuleReading) =>
  numberAt(object, `dashboard.${section}.${member}`);

/** A single module: its fault or activity, and its temperatures. */
export const Module = observer(function Module({ object, preset, columns, rows }: TileView) {
  const state = objectStatus(object).label;
  const kind = buderusKind(object.type);
  if (!kind || kind === 'block')
    return (
      <Body>
        <Line look="headline">{state}</Line>
      </Body>
    );
  const [fault] = isReporting(object) ? activeFaults(object) : [];
  const activity = isReporting(object) ? activityText(object, kind) : '';
  const hasNoRoom = kind === 'circuit' && readingValue(object, room) === undefined;
  const { main, all } = hasNoRoom ? circuitWithoutRoom : moduleReadings[kind];
  if (columns === 1)
    return (
      <Body>
        <ValueText value={readingValue(object, main)?.toFixed(1)} unit="°" size={28} isCentred />
        {activity && !fault && <Line look="activity">{activity}</Line>}
        <Line look="note" isFault={!!fault} id="tile.status">
          {fault ?? state}
        </Line>
        <MainCaption reading={main} />
      </Body>
    );

  const isBesideChart = kind === 'adapter' && preset.id === buderusWide;
  return (
    <Body>
      <Line look="headline" isFault={!!fault} id="tile.status">
        {fault ?? (activity || state)}
      </Line>
      <div className={styles.values}>
        {(isBesideChart ? [main] : all).map((reading) => (
          <Reading
            key={`${reading.section}.${reading.member}`}
            caption={reading.caption()}
            value={readingValue(object, reading)}
            isPercent={reading.isPercent}
          />
        ))}
      </div>
      {(kind === 'circuit' || kind === 'dhw') && <Modes kind={kind} />}
      {rows > 1 && kind === 'fm458' && <HeatSources sources={heatSources(object, [object])} />}
      {rows > 1 && kind === 'boiler' && <Burner />}
    </Body>
  );
});

/** The target of a reading or, without one, what it measures. */
const MainCaption = observer(function MainCaption({ reading }: { reading: ModuleReading }) {
  const target = readingValue(useTile().object, targetOf(reading));
  return (
    <Line look="caption">
      {target === undefined ? reading.caption() : `${targetCaption()} ${writeValue(target.toFixed(1))}°`}
    </Line>
  );
});

const activityText = (object: CloudObject, kind: ModuleKind) =>
  kind === 'boiler' ? burnerText(object) + modulationText(object, (value) => value.toFixed(0)) : moduleSummary(object);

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
