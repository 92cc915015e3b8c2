import { objectGraph } from '../../core/catalog/binding/graph';
import { currentCatalog } from '../../core/catalog/catalog';
import { type GraphAxis, type GraphPreset, type GraphSeries, pageGraph } from '../../core/catalog/graphs';
import type { ChartLines, LineSource } from '../../core/charts/chart';
import { deviceKind, isFamily, isFirstController, typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';

/** A line that an object offers for charts: a value or a state. */
export interface BoardLine {
  /** The line's number in the object's history. */
  line: number;
  caption: string;
  unit: string;
  precision: number;
  series: GraphSeries;
}

/** An object as a board stores it. */
export interface BoardObject {
  id: number;
  name: string;
  type: number;
}

/** The objects that have been loaded, with the settings that their lines depend on. */
export type LoadedObjects = Pick<ReadonlyMap<number, CloudObject>, 'get' | 'has'>;

/** An object's lines, values first; until it has been loaded, all that its type can have. */
export function linesOf({ id, type }: BoardObject, loadedObjects: LoadedObjects): BoardLine[] {
  const object = loadedObjects.get(id);
  const isReady = object && (object.areSettingsLoaded || !dependsOnSettings(type));
  const graph = isReady ? objectGraph(object) : currentCatalog().view(type, pageGraph);
  const { axes, series, order } = graph ?? stateGraph(type) ?? { axes: new Map(), series: new Map(), order: [] };
  const lines = order.flatMap((line) => {
    const lineSeries = series.get(line);
    const { unit = '', precision = 0 } = axes.get(lineSeries?.axis ?? '') ?? {};
    return lineSeries ? { line, caption: lineSeries.caption, unit: unit.trim(), precision, series: lineSeries } : [];
  });
  const ofKind = (kind: GraphSeries['kind']) => lines.filter((line) => line.series.kind === kind);
  return [...ofKind('line'), ...ofKind('band')];
}

/** The numbers of an object's values or of its states. */
export function lineNumbers(object: BoardObject, kind: GraphSeries['kind'], loadedObjects: LoadedObjects): number[] {
  return linesOf(object, loadedObjects).flatMap(({ line, series }) => (series.kind === kind ? line : []));
}

/** Whether a type has lines that depend on the object's settings. */
export function dependsOnSettings(type: number): boolean {
  const graph = currentCatalog().view(type, pageGraph);
  if (!graph || graph.isView) return false;
  return [...graph.series.values()].some(({ conditions, sensor }) => conditions.length > 0 || sensor !== undefined);
}

/** Touch keys and key fobs, which have no state. */
const keySubtypes = [30, 31];

/** The graph of a type without its own: the state, which is the first line. */
function stateGraph(type: number): GraphPreset | undefined {
  const { kind, subtype } = typeCode(type);
  const hasState =
    !isFamily(type) && !isFirstController(type) && !(kind === deviceKind && keySubtypes.includes(subtype));
  const catalog = currentCatalog();
  if (!hasState || !catalog.config(type)) return undefined;
  const caption = catalogText('global.objectState');
  return {
    isView: false,
    axes: new Map([['band0', { isPanel: false, caption, unit: '', precision: 0 }]]),
    series: new Map([
      [1, { kind: 'band', axis: 'band0', caption, states: catalog.states, values: new Map(), conditions: [] }],
    ]),
    order: [1],
  };
}

/** A line on a board's chart, with its object. */
export interface ChosenLine extends BoardLine {
  object: CloudObject;
}

const colours = ['#0072B0', '#2F80D1', '#10A37F', '#8B5CF6', '#DB2777', '#E49E22', '#0891B2', '#65A30D'];

/** The colour of the first, second, … line on a chart. */
export const colourAt = (index: number): string => colours[index % colours.length]!;

/**
 * Combines lines in one chart. Values with the same unit share an axis, each state has a lane of its own.
 * @param places stand before the names of these objects, by id
 */
export function chartLines(chosenLines: readonly ChosenLine[], places?: ReadonlyMap<number, string>): ChartLines {
  const axes = new Map<string, GraphAxis>();
  const series = new Map<number, GraphSeries>();
  const sources = new Map<number, LineSource>();
  const units = [...new Set(chosenLines.flatMap(({ series: { kind }, unit }) => (kind === 'line' ? unit : [])))];
  for (const [at, chosenLine] of chosenLines.entries()) {
    const { object, line, unit, precision, series: ownSeries } = chosenLine;
    const caption = [places?.get(object.id), object.name, chosenLine.caption].filter(Boolean).join(' · ');
    const unconditional = { conditions: [], sensor: undefined };
    if (ownSeries.kind === 'band') {
      const axis = `status${at + 1}`;
      axes.set(axis, { isPanel: false, caption, unit: '', precision: 0 });
      series.set(at + 1, { ...ownSeries, ...unconditional, axis, caption, shownWhen: undefined });
    } else {
      const axis = `unit${units.indexOf(unit)}`;
      const finestPrecision = Math.max(precision, axes.get(axis)?.precision ?? 0);
      axes.set(axis, { isPanel: true, caption: unit, unit, precision: finestPrecision });
      series.set(at + 1, {
        ...ownSeries,
        ...unconditional,
        axis,
        caption: unit ? `${caption}, ${unit}` : caption,
        color: colourAt(at),
        darkColor: undefined,
        // Keeps the chart from colouring the line by the state.
        colorKey: 'view',
        isDashed: false,
        offWhen: undefined,
      });
    }
    sources.set(at + 1, { object, line });
  }
  return { kind: 'board', graph: { isView: false, axes, series, order: [...series.keys()] }, sources };
}
