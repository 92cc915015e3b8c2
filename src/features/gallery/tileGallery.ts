import { compareStructural, makeAutoObservable, observable, observableRef } from 'mobx';
import { currentCatalog } from '../../core/catalog/catalog';
import { type LocalCommand, LocalCommands } from '../../core/catalog/samples/localCommands';
import type { PreviewCase } from '../../core/catalog/samples/previewCases';
import { sampleObject } from '../../core/catalog/samples/sampleObject';
import type { JsonMap } from '../../core/json/json';
import { setJsonAtPath } from '../../core/json/write';
import { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectStore } from '../../core/objects/objectStore';
import { openSample } from './openSample';
import { tileExamples } from './tileExamples';

export type IconStyleName = 'classic' | 'colorful';

/** The type and id of the samples' controller. */
const systemType = 0x1001006;

const circuitType = 0x2007001;
const circuits: [name: string, actual: number][] = [
  ['Котловой', 62],
  ['ГВС', 55.4],
  ['Тёплый пол', 32.1],
  ['Радиаторы', 21],
];
const firstCircuit = 701;

/** The sample objects of the tile gallery, with the look and data that the viewer chooses. */
export class TileGallery {
  readonly examples = tileExamples(currentCatalog());
  /** The sample objects by type. */
  readonly objects: ReadonlyMap<number, CloudObject>;
  readonly commands = new LocalCommands({ automatic: false });
  hasPanel = false;
  iconStyle: IconStyleName;
  /** These follow the app while undefined. */
  isDark: boolean | undefined;
  fixedTileScale: boolean | undefined;
  readonly textScale: number | undefined;
  /** The ids of the objects in view, from the top. */
  visibleTypes: readonly number[] = [];
  private readonly shownCases = observable.map<number, string>();

  /** @param parameters the query of the address that the app was opened with */
  constructor(
    private readonly store: Pick<ObjectStore, 'openObject' | 'closeObject'>,
    parameters: URLSearchParams,
  ) {
    this.iconStyle = parameters.get('tiles') === 'colorful' ? 'colorful' : 'classic';
    this.isDark = parameters.has('theme') ? parameters.get('theme') === 'dark' : undefined;
    this.fixedTileScale = parameters.has('fixed') ? parameters.get('fixed') === '1' : undefined;
    this.textScale = parameters.has('text') ? textScaleOf(parameters.get('text')!) : undefined;
    const types = [systemType, ...this.examples.map(({ type }) => type)];
    this.objects = new Map(types.map((type) => [type, new CloudObject(inSystem(sampleObject(type)))]));
    const system = this.objects.get(systemType)!;
    system.ownJson.name = 'Дом · Котельная';
    for (const { type, widget } of this.examples) {
      const object = this.objects.get(type)!;
      const childCircuits = widget.kind === 'multiCircuit' ? sampleCircuits(object) : [];
      object.relatedObjects = [...new Set([object, system, ...childCircuits])];
    }
    makeAutoObservable<TileGallery, 'store' | 'shownCases'>(this, {
      examples: false,
      objects: false,
      commands: false,
      store: false,
      shownCases: false,
      visibleTypes: observableRef,
    });
  }

  open(): void {
    for (const object of this.objects.values()) openSample(object, this.store, this.commands);
  }

  close(): void {
    for (const object of this.objects.values()) this.closeSample(object);
    this.commands.close();
  }

  togglePanel(): void {
    this.hasPanel = !this.hasPanel;
  }

  setIconStyle(style: IconStyleName): void {
    this.iconStyle = style;
  }

  setDark(isDark: boolean): void {
    this.isDark = isDark;
  }

  fixTileScale(isFixed: boolean): void {
    this.fixedTileScale = isFixed;
  }

  setVisibleTypes(ids: readonly number[]): void {
    if (!compareStructural(ids, this.visibleTypes)) this.visibleTypes = ids;
  }

  /** The preview case of an object. */
  caseOf(type: number): string {
    return this.shownCases.get(type) ?? 'normal';
  }

  /** Replaces an object's data by a preview case. */
  showCase({ id, sample }: PreviewCase): void {
    const type = Number(sample.type);
    const object = this.objects.get(type)!;
    this.closeSample(object);
    this.commands.reset(type);
    const { ownJson } = object;
    for (const member of Object.keys(ownJson)) delete ownJson[member];
    Object.assign(ownJson, inSystem(structuredClone(sample)));
    openSample(object, this.store, this.commands);
    this.shownCases.set(type, id);
  }

  /** The unfinished commands of an object, and always its last one. */
  commandsOf(type: number): LocalCommand[] {
    const ownCommands = this.commands.commands.filter(
      ({ objectId, answer }) => objectId === type && answer !== 'dropped',
    );
    return ownCommands.filter((command, at) => at === ownCommands.length - 1 || !this.commands.isSettled(command));
  }

  /** Drops pending commands first, since `closeObject` would wait for their answers. */
  private closeSample(object: CloudObject): void {
    object.control?.close();
    this.store.closeObject(object);
  }
}

const inSystem = (sample: JsonMap): JsonMap => ({ ...sample, system_id: systemType });

/** Parses a percentage. */
function textScaleOf(text: string): number {
  const share = text.trim() ? Number(text) / 100 : NaN;
  return Number.isNaN(share) ? 1 : Math.min(Math.max(share, 0.8), 2);
}

const sampleCircuits = (parent: CloudObject) =>
  circuits.map(([name, actual], at) => {
    const circuit = { ...inSystem(sampleObject(circuitType)), id: firstCircuit + at, parent_id: parent.id, name };
    setJsonAtPath(circuit, ['dashboard', 'actual'], actual);
    return new CloudObject(circuit);
  });
