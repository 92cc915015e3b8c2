/*
 * Turns the chart definitions of catalog types into presets and fits a preset to a single object.
 * The type views choose between the newer format, the older one and a fallback made from
 * sparklines, and the parsers collect axes and series in a GraphBuilder. Each series names its
 * axis by key, and the preset's order lists the line ids. Afterwards filterGraph drops what an
 * object lacks and withOwnUnits sets its units; both leave the given preset unchanged, so it can
 * serve many objects.
 */
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { labelText } from '../texts/catalogTexts';
import type { StateInfo, TypeSource, TypeView } from './catalog';
import { type Condition, parseConditions, parseRule, type Rule, ruleHolds } from './conditions';
import type { TextOf } from './controls';
import { integerIn, mapIn, mapsIn, needed, numberIn, textIn, textFormIn } from './members';

/** A lane of states or a panel of lines. */
export interface GraphAxis {
  isPanel: boolean;
  caption: string;
  unit: string;
  /** Path of the object's own unit. */
  unitPath?: string;
  precision: number;
  /**
   * Set from the scale of the newer format; charts of the older format leave both bounds
   * undefined.
   */
  min?: number;
  max?: number;
}

interface Series {
  /** The key of its axis. */
  axis: string;
  caption: string;
  /**
   * All must hold. A line of an older panel carries the panel's conditions before its own; in the
   * newer format the list is empty.
   */
  conditions: readonly Condition[];
  /** Path of a setting that must refer to a sensor. */
  sensor?: string;
}

/** A lane of states. */
export interface StatusBand extends Series {
  kind: 'band';
  /**
   * Comes from the newer format and is evaluated by filterGraph. Without a rule, the band is not
   * restricted by one.
   */
  shownWhen?: Rule;
  states: ReadonlyMap<number, StateInfo>;
  /** Labels and colours of values that are not object states. */
  values: ReadonlyMap<number, { label: string; color: string }>;
  otherColor?: string;
  shortCaption?: string;
}

export interface ValueLine extends Series {
  kind: 'line';
  /**
   * Not evaluated by filterGraph: a line with this rule stays in the preset, and the rule is
   * passed on with it.
   */
  offWhen?: Rule;
  color: string;
  darkColor?: string;
  /** A name in the charts' palette, or "view" for a fixed colour. Without it, states can colour the line. */
  colorKey?: string;
  isCorridor: boolean;
  isStepped: boolean;
  isDashed: boolean;
}

export type GraphSeries = StatusBand | ValueLine;

/** The lines, panels and bands of a type's chart. */
export interface GraphPreset {
  /** Whether the newer format is used, which contains its own colours and rules. */
  isView: boolean;
  /**
   * Keys combine the kind and the position in the definition, such as "band0" or "panel1". After
   * filtering, the remaining axes keep their keys, so numbers can be missing.
   */
  axes: ReadonlyMap<string, GraphAxis>;
  series: ReadonlyMap<number, GraphSeries>;
  /** The ids of the lines in the order in which they are drawn. */
  order: readonly number[];
}

/**
 * Kept apart from lineColors because the same name can mean another shade: green is #00aa6f for
 * bands but #10A37F for lines.
 */
const bandColors: Readonly<Record<string, string>> = {
  green: '#00aa6f',
  blue: '#0072b0',
  orange: '#e49e22',
  red: '#de3b3d',
  purple: '#8b5cf6',
  teal: '#0891b2',
  pink: '#db2777',
  gray: '#69737d',
  lime: '#65a30d',
};

const lineColors: Readonly<Record<string, string>> = {
  green: '#10A37F',
  blue: '#2F80D1',
  red: '#DE3B3D',
  pink: '#DB2777',
  brown: '#A0663C',
  lilac: '#A78BFA',
  lightBlue: '#38BDF8',
  black: '#182029',
};

/**
 * Excludes the colour of the very first line. With 1 line before, the index is 0; with 4 it is 3;
 * with 5 it is 4 % 4 = 0, so the turn starts again.
 */
const defaultLineColors = ['#2F80D1', '#10A37F', '#8B5CF6', '#DB2777'];

/**
 * The own-property test keeps names such as "constructor" from finding inherited members. An
 * unknown name gives undefined, and each caller supplies its own fallback.
 */
const colorOf = (palette: Readonly<Record<string, string>>, name: string) =>
  Object.hasOwn(palette, name) ? palette[name] : undefined;

/** The chart from which tiles take their sparklines. */
export const tileGraph: TypeView<GraphPreset | undefined> = {
  empty: undefined,
  build: (config, source) => {
    // Even an empty graph object counts as a definition and gives an empty chart; the sparklines
    // are used just when there is none.
    const graph = mapIn(config, 'graph');
    return graph ? parseGraph(graph, source) : statusGraph(source);
  },
};

/** The chart of a type's page. */
export const pageGraph: TypeView<GraphPreset | undefined> = {
  empty: undefined,
  build: (config, source) => {
    // The newer format is read from the type's entry, the older one from its config. Without
    // graphView, the page shows the same chart as the tiles.
    const view = mapIn(source.entry, 'graphView');
    return view ? parseGraphView(view, source) : tileGraph.build(config, source);
  },
};

/** A chart of the sensors that an object lists at a path. */
export const sensorsGraph: TypeView<{ path: string; hasOwn: boolean } | undefined> = {
  empty: undefined,
  build: (config) => {
    const source = config.sensorsGraph;
    if (!isJsonMap(source) || typeof source.path !== 'string') return undefined;
    // True unless the member is exactly false, so a missing one counts as true.
    return { path: source.path, hasOwn: source.own !== false };
  },
};

/** Collects axes and lines in the order in which they are drawn. */
class GraphBuilder {
  readonly axes = new Map<string, GraphAxis>();
  readonly series = new Map<number, GraphSeries>();
  readonly order: number[] = [];
  /** The number of lines of values so far. */
  lineCount = 0;

  /**
   * A line id must be added once per chart: a second call would replace the series but list the id
   * twice in the order. The count includes lines with a colour of their own, which therefore use
   * up a turn of the default colours.
   */
  add(line: number, series: GraphSeries) {
    this.series.set(line, series);
    this.order.push(line);
    if (series.kind === 'line') this.lineCount++;
  }

  /**
   * Hands over the builder's own collections without copying them, so nothing may be added
   * afterwards.
   */
  preset(isView: boolean): GraphPreset {
    return { isView, axes: this.axes, series: this.series, order: this.order };
  }
}

const bandAxis = (caption: string): GraphAxis => ({ isPanel: false, caption, unit: '', precision: 0 });

function parseGraph(graph: JsonMap, source: TypeSource): GraphPreset {
  const builder = new GraphBuilder();
  // Bands are added before panels, so their lines come first in the order.
  for (const [index, band] of mapsIn(graph, 'bands').entries()) addBand(builder, `band${index}`, band, source);
  for (const [index, panel] of mapsIn(graph, 'panels').entries())
    addPanel(builder, `panel${index}`, panel, source.text);
  return builder.preset(false);
}

const translated = (source: JsonMap, name: string, text: TextOf) => text(textFormIn(source, name) ?? '');

function addBand(builder: GraphBuilder, axis: string, band: JsonMap, { text, catalog: { states } }: TypeSource): void {
  const caption = translated(band, 'caption', text);
  // Either a name from bandColors or a colour itself: "gray" becomes #69737d, and an unknown text
  // is kept as it is.
  const otherColor = textIn(band, 'otherColor');
  builder.axes.set(axis, bandAxis(caption));
  builder.add(needed(integerIn, band, 'line'), {
    kind: 'band',
    axis,
    caption,
    states,
    values: new Map(mapsIn(band, 'values').map((value) => bandValue(value, text))),
    otherColor: otherColor && (colorOf(bandColors, otherColor) ?? otherColor),
    shortCaption: translated(band, band.short == null ? 'caption' : 'short', text),
    conditions: parseConditions(band),
    sensor: textFormIn(band, 'sensor'),
  });
}

function addPanel(builder: GraphBuilder, axis: string, panel: JsonMap, text: TextOf): void {
  builder.axes.set(axis, {
    isPanel: true,
    caption: translated(panel, 'caption', text),
    unit: translated(panel, 'unit', text),
    unitPath: textIn(panel, 'unitPath'),
    precision: integerIn(panel, 'precision') ?? 0,
  });
  // The panel's conditions are copied to each of its lines because an axis has none. When they
  // fail, all its lines go, and filterGraph then removes the panel.
  for (const source of mapsIn(panel, 'series')) {
    // Stays in the preset even if lineColors does not know the name; the line then gets its
    // default colour.
    const colorKey = textFormIn(source, 'color');
    const isSetpoint = source.setpoint === true;
    // Read before the line is added, so lineCount is the number of lines before this one, across
    // all panels. A setpoint has a fixed colour but is counted as well.
    const defaultColor = isSetpoint ? '#F08C00' : defaultLineColor(builder.lineCount);
    builder.add(needed(integerIn, source, 'line'), {
      kind: 'line',
      axis,
      caption: translated(source, 'caption', text),
      color: colorOf(lineColors, colorKey ?? '') ?? defaultColor,
      darkColor: colorKey === 'black' ? '#E5ECF1' : undefined,
      colorKey,
      isCorridor: source.band === true,
      isStepped: source.step === true,
      isDashed: isSetpoint,
      conditions: [...parseConditions(panel), ...parseConditions(source)],
      sensor: textFormIn(source, 'sensor'),
    });
  }
}

/** The colour of a line that names none. The lines after the first take turns with the other colours. */
const defaultLineColor = (linesBefore: number) =>
  linesBefore ? defaultLineColors[(linesBefore - 1) % defaultLineColors.length]! : '#0072B0';

/**
 * Returns a key and value pair for the Map constructor, so if a value is listed twice, the later
 * entry wins.
 */
function bandValue(source: JsonMap, text: TextOf) {
  const color = needed(textIn, source, 'color');
  const label = text(needed(textIn, source, 'label'));
  return [needed(integerIn, source, 'value'), { label, color: colorOf(bandColors, color) ?? color }] as const;
}

/** The chart of a type that defines none: the states from its sparklines. */
function statusGraph({ entry, text, catalog: { states } }: TypeSource): GraphPreset | undefined {
  // Sparklines of another kind or without a numeric line yield an empty list, which flatMap drops.
  // Fractions are cut off, so 3.7 becomes 3.
  const lines = mapsIn(entry, 'widgetPresets').flatMap(({ sparkline }) =>
    isJsonMap(sparkline) && sparkline.kind === 'status' && typeof sparkline.line === 'number'
      ? Math.trunc(sparkline.line)
      : [],
  );
  if (!lines.length) return undefined;
  const caption = text('global.objectState');
  const builder = new GraphBuilder();
  builder.axes.set('band0', bandAxis(caption));
  // The set removes repeated ids, since several widgets can show the same line, and keeps the
  // order of first appearance. All these lines share one lane.
  for (const line of new Set(lines))
    builder.add(line, { kind: 'band', axis: 'band0', caption, states, values: new Map(), conditions: [] });
  return builder.preset(false);
}

function parseGraphView(view: JsonMap, source: TypeSource): GraphPreset {
  const builder = new GraphBuilder();
  for (const [index, band] of mapsIn(view, 'bands').entries()) addViewBand(builder, `band${index}`, band, source);
  for (const [index, panel] of mapsIn(view, 'panels').entries())
    addViewPanel(builder, `panel${index}`, panel, source.text);
  return builder.preset(true);
}

/**
 * Anything but an object counts as no rule.
 */
function ruleIn(source: JsonMap, name: string): Rule | undefined {
  const rule = source[name];
  return isJsonMap(rule) ? parseRule(rule) : undefined;
}

function addViewBand(
  builder: GraphBuilder,
  axis: string,
  band: JsonMap,
  { text, catalog: { states } }: TypeSource,
): void {
  const caption = labelText(band.caption, text);
  // Colours are taken literally here, without the palette lookup that bandValue does for the older
  // format.
  const values = mapsIn(band, 'values').map((value) => {
    const label = labelText(value, text);
    return [needed(integerIn, value, 'value'), { label, color: needed(textIn, value, 'color') }] as const;
  });
  builder.axes.set(axis, bandAxis(caption));
  builder.add(needed(integerIn, band, 'line'), {
    kind: 'band',
    axis,
    caption,
    shownWhen: ruleIn(band, 'shownWhen'),
    states,
    values: new Map(values),
    otherColor: textIn(band, 'otherColor'),
    shortCaption: labelText(band.short ?? band.caption, text),
    conditions: [],
  });
}

function addViewPanel(builder: GraphBuilder, axis: string, panel: JsonMap, text: TextOf): void {
  // The empty object lets the bounds be read in the same way when the panel has no scale.
  const scale = mapIn(panel, 'scale') ?? {};
  builder.axes.set(axis, {
    isPanel: true,
    caption: labelText(panel.caption, text),
    unit: labelText(panel.unit, text),
    unitPath: textIn(panel, 'unitPath'),
    precision: integerIn(panel, 'precision') ?? 0,
    min: numberIn(scale, 'min'),
    max: numberIn(scale, 'max'),
  });
  for (const line of mapsIn(panel, 'lines')) {
    // An object with a light and an optional dark colour. If it also has a state member, colorKey
    // stays undefined, which lets states colour the line; otherwise "view" marks the colour as
    // fixed.
    const color = needed(mapIn, line, 'color');
    builder.add(needed(integerIn, line, 'line'), {
      kind: 'line',
      axis,
      caption: labelText(line.caption, text),
      offWhen: ruleIn(line, 'offWhen'),
      color: needed(textIn, color, 'light'),
      darkColor: textIn(color, 'dark'),
      colorKey: color.state == null ? 'view' : undefined,
      isCorridor: line.corridor != null,
      isStepped: line.step === true,
      isDashed: line.style === 'dashed',
      conditions: [],
    });
  }
}

/** Removes the lines that an object's settings rule out. Returns the same preset if no line has a condition. */
export function filterGraph(
  preset: GraphPreset,
  conditionsHold: (conditions: readonly Condition[]) => boolean,
  isConfigured: (path: string) => boolean,
): GraphPreset {
  // Value lines have no rule that hides them, so their conditions and sensor alone decide.
  const rulesOf = (line: GraphSeries) => (line.kind === 'band' ? line.shownWhen : undefined);
  const allSeries = [...preset.series];
  if (!allSeries.some(([, line]) => line.conditions.length || line.sensor !== undefined || rulesOf(line)))
    return preset;
  // A series must pass its rule, its conditions and its sensor. The callback also receives empty
  // condition lists and must return true for them, or every series without conditions would
  // vanish.
  const series = new Map(
    allSeries.filter(([, line]) => {
      const rule = rulesOf(line);
      return (
        (!rule || ruleHolds(rule, conditionsHold, isConfigured)) &&
        conditionsHold(line.conditions) &&
        (line.sensor === undefined || isConfigured(line.sensor))
      );
    }),
  );
  // An axis stays as long as one remaining series uses it, which prevents empty lanes and panels
  // after filtering.
  const usedAxes = new Set(Array.from(series.values(), (line) => line.axis));
  const axes = new Map([...preset.axes].filter(([key]) => usedAxes.has(key)));
  return { ...preset, axes, series, order: preset.order.filter((line) => series.has(line)) };
}

/** Replaces the preset's units with the object's own. */
export function withOwnUnits(preset: GraphPreset, valueAt: (path: string) => Json | undefined): GraphPreset {
  // Returns the same preset if no axis has a path, which avoids a copy.
  if (![...preset.axes.values()].some((axis) => axis.unitPath)) return preset;
  const axes = Array.from(preset.axes, ([key, axis]) => {
    // Only text that is not empty replaces the unit. With a number, an empty text or no value at
    // the path, the axis keeps the catalog's unit.
    const unit = axis.unitPath && valueAt(axis.unitPath);
    return [key, typeof unit === 'string' && unit ? { ...axis, unit } : axis] as const;
  });
  return { ...preset, axes: new Map(axes) };
}
