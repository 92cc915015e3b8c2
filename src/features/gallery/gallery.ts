/*
 * Holds the state of the control gallery: the chosen kind of control, the preview state, the
 * width, the text scale and the theme, first read from the address. Opening builds three sample
 * objects for the chosen kind, fills them with sample values, opens them in the store with local
 * commands and then puts them into the preview state. A new kind or state closes these samples and
 * opens fresh ones, so nothing carries over. The constructor opens nothing, so a view must call
 * open before it reads the main object, and close when it is done.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { serviceKey } from '../../core/catalog/binding/service';
import { currentCatalog } from '../../core/catalog/catalog';
import type { Control } from '../../core/catalog/controls';
import { LocalCommands } from '../../core/catalog/samples/localCommands';
import { sampleObject } from '../../core/catalog/samples/sampleObject';
import type { ServiceAction } from '../../core/catalog/serviceActions';
import type { CatalogEntry } from '../../core/catalog/settings';
import type { JsonMap } from '../../core/json/json';
import { setJsonAtPath } from '../../core/json/write';
import { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectStore } from '../../core/objects/objectStore';
import { galleryEntries, type GalleryEntry, plainEntry } from './galleryEntries';
import { openSample } from './openSample';
import { circuitIds, type SampleValues, sampleValues } from './sampleValues';

/**
 * The keys are also the accepted values of the address parameter "state" and part of the button
 * ids, so renaming one breaks existing addresses.
 */
export const previewStates = {
  ready: 'Готов',
  empty: 'Пусто',
  minimum: 'Минимум',
  maximum: 'Максимум',
  unresolved: 'Связь недоступна',
  loading: 'Загрузка связей',
  locked: 'Заперт программой',
  unavailable: 'Нет соединения',
  busy: 'Команда в пути',
} as const;
export type PreviewState = keyof typeof previewStates;

/** An open object, and the control that it shows. */
export interface Sample {
  title: string;
  object: CloudObject;
  entry: CatalogEntry;
  action?: ServiceAction;
}

/**
 * These limits apply to the width from the address. The setter stores what it gets.
 */
const maxWidth = 800;
const minWidth = 320;
const anyCommand = 1;

/** One kind of control on three sample objects, in the state that the viewer chooses. */
export class Gallery {
  /** The first entry of each kind. */
  readonly entries: readonly GalleryEntry[];
  /**
   * An index into the list with one entry for each label, not into the full list.
   */
  selectedIndex: number;
  state: PreviewState;
  width: number;
  textScale: number;
  isDark: boolean;
  /**
   * Replaced as a whole and never changed in place, because MobX tracks only the reference. Empty
   * before opening and after closing.
   */
  samples: readonly Sample[] = [];
  /** The key of the current samples, so that no view is reused for the next ones. */
  samplesKey = 0;
  /**
   * Keeps all entries of a label, so that the three samples can show different variants of one
   * kind. Field initializers run before the constructor body, so the catalog must already be
   * running when a gallery is created.
   */
  private readonly allEntries = galleryEntries(currentCatalog());
  private commands = new LocalCommands({ automatic: true });

  /** @param parameters the query of the address that the app was opened with */
  constructor(
    private readonly store: Pick<ObjectStore, 'openObject' | 'closeObject'>,
    private readonly parameters: URLSearchParams,
  ) {
    const state = parameters.get('state') ?? '';
    const labels = this.allEntries.map(({ label }) => label);
    this.entries = this.allEntries.filter(({ label }, at) => labels.indexOf(label) === at);
    // An absent or unknown label gives -1, which becomes 0, the first entry.
    this.selectedIndex = Math.max(
      this.entries.findIndex(({ label }) => label === parameters.get('control')),
      0,
    );
    // Checks own members only, so that an inherited name such as "constructor" isn't taken for a
    // state.
    this.state = Object.hasOwn(previewStates, state) ? (state as PreviewState) : 'ready';
    // The default replaces a missing number before the limits apply: no width gives 430, 2000
    // gives 800 and 1 gives 320. The text scale below has no limits.
    this.width = Math.min(Math.max(this.numberOf('width') ?? 430, minWidth), maxWidth);
    this.textScale = this.numberOf('scale') ?? 1;
    this.isDark = parameters.get('theme') === 'dark';
    makeAutoObservable<Gallery, 'store' | 'parameters' | 'allEntries' | 'commands'>(this, {
      allEntries: false,
      entries: false,
      samples: observableRef,
      store: false,
      parameters: false,
      commands: false,
    });
  }

  /**
   * The index is valid from the start, since the entry list is never empty: two entries are added
   * to it whatever the catalog contains.
   */
  get selectedEntry(): GalleryEntry {
    return this.entries[this.selectedIndex]!;
  }

  /** The object that the tools change. */
  get mainObject(): CloudObject {
    // Fails while no samples are open.
    return this.samples[0]!.object;
  }

  selectEntry(index: number): void {
    this.selectedIndex = index;
    this.restart();
  }

  setState(state: PreviewState): void {
    this.state = state;
    this.restart();
  }

  setWidth(width: number): void {
    this.width = width;
  }

  setTextScale(textScale: number): void {
    this.textScale = textScale;
  }

  toggleTheme(): void {
    this.isDark = !this.isDark;
  }

  /**
   * MobX runs this as one action, so observers don't see the moment between closing and opening
   * when there is no main object.
   */
  restart(): void {
    this.close();
    this.open();
  }

  /**
   * Overwrites the list of samples, so earlier ones must be closed first or their objects stay
   * open in the store.
   */
  open(): void {
    this.samplesKey++;
    // Without automatic answers in the busy state, the command that is sent for each sample stays
    // pending.
    this.commands = new LocalCommands({ automatic: this.state !== 'busy' });
    const { label, entry } = this.selectedEntry;
    const isEmergency = entry.control.kind === 'number' && this.parameters.get('hint') === 'emergency';
    const looks = [isEmergency ? emergencyLook : usualLook, plainLook, longLook];
    const variants = this.allEntries.filter((variant) => variant.label === label);
    // Goes round the variants when there are fewer than three: two variants give the samples 0, 1
    // and 0, and one variant is shown three times. A fourth would not appear.
    this.samples = looks.map((look, at) => this.makeSample(look, variants[at % variants.length]!, at));
  }

  /**
   * May be called with no samples. In the "unavailable" state the store gets each object a second
   * time here, because it was already closed when the state was applied.
   */
  close(): void {
    for (const { object } of this.samples) this.store.closeObject(object);
    this.samples = [];
    this.commands.close();
  }

  /** The device reports these values. */
  reportValues(values: JsonMap | undefined): void {
    setValues(this.mainObject, values);
  }

  /**
   * Changes all three samples, though the button that calls it shows the state of the first.
   */
  setBlocked(isBlocked: boolean): void {
    for (const { object } of this.samples) setValues(object, { blocked: isBlocked });
  }

  /**
   * The order matters: the usual values come first, then those of the look on top, then the object
   * is opened, and the preview state comes last. That state may close the object again or send a
   * command through it, and both need it open.
   */
  private makeSample(look: SampleLook, { type, entry, action }: GalleryEntry, at: number): Sample {
    const { control } = entry;
    const { caption, description } = look.wording(entry);
    // The samples are open together and are registered by id, so each needs its own. Type 5 would
    // give 5, 100000005 and 200000005.
    const object = new CloudObject({ ...sampleObject(type), id: type + at * 100_000_000, blocked: false });
    const circuits = circuitIds.map((id, place) => sampleCircuit(id, place, look === longLook));
    object.relatedObjects = [object, ...circuits];
    setValues(object, sampleValues(control, object).usual);
    // Computed anew, since they can depend on the usual ones.
    setValues(object, look.values?.(sampleValues(control, object), control));

    openSample(object, this.store, this.commands);
    this.applyState(object, control, action);
    // The entry is rebuilt without conditions and requirements, so that none of the original ones
    // affect the sample. A service action gets the texts of the look too.
    return {
      title: look.title,
      object,
      entry: plainEntry(caption, control, description),
      action: action && { ...action, caption, description },
    };
  }

  /** Puts the object into the chosen state. */
  private applyState(object: CloudObject, control: Control, action?: ServiceAction): void {
    const { state } = this;
    // Computed again after the look's values were written, as they can change which options are
    // available.
    const values = sampleValues(control, object);
    object.areSettingsLoaded = state !== 'loading';
    // A control without values for the state keeps what it has, because undefined writes nothing.
    if (state === 'empty' || state === 'minimum' || state === 'maximum') setValues(object, values[state]);
    // Both states point to an object that doesn't exist and differ in whether the settings count
    // as loaded.
    if (state === 'unresolved' || state === 'loading') setValues(object, values.unresolved);
    if (state === 'locked') setValues(object, { blocked: true });
    if (state === 'unavailable') this.store.closeObject(object);
    // An action is marked by its service key and a control by the paths it writes. With no keys,
    // no command is sent and the sample looks as in the ready state.
    const keys = state !== 'busy' ? [] : action ? [serviceKey(action)] : writtenPaths(control);
    // This command gets no answer, so the control stays busy.
    if (keys.length) object.sendObjectCommand(anyCommand, {}, new Set(keys)).catch(() => {});
  }

  /**
   * An absent or blank parameter has to become NaN explicitly, because Number('') is 0 and
   * "width=" would then give 320 instead of the default. Infinity is rejected as well.
   */
  private numberOf(name: string): number | undefined {
    const number = Number(this.parameters.get(name)?.trim() || Number.NaN);
    return Number.isFinite(number) ? number : undefined;
  }
}

/**
 * Each key is a dotted path: "settings.touchBase" writes the member touchBase within settings.
 * Other members stay, so later calls add to earlier ones. The change is reported once, after all
 * writes, and also when there are none.
 */
function setValues(object: CloudObject, values: JsonMap = {}): void {
  for (const [path, value] of Object.entries(values)) setJsonAtPath(object.ownJson, path.split('.'), value);
  object.reportChange();
}

/**
 * The place counts from 0, so the names are numbered from 1. Only the first circuit can get the
 * long name.
 */
function sampleCircuit(id: number, place: number, hasLongName: boolean): CloudObject {
  return new CloudObject({
    id,
    type: 0x2007001,
    name: hasLongName && !place ? 'Котловой контур с длинным названием для проверки строки' : `Контур ${place + 1}`,
    state: { status: 49 },
    access: { permission: 3, sharing: 0 },
    dashboard: { actual: 21.5 },
  });
}

/** The paths that make a control busy while a command for them is pending. */
function writtenPaths(control: Control): string[] {
  // A range may have one handle. The missing one yields an empty array, which flatMap drops.
  if (control.kind === 'range') return [control.lower, control.upper].flatMap((handle) => handle?.path || []);
  if (control.kind === 'boiler-model') return ['settings.boilerBrandModel'];
  if (control.kind === 'geolocation') return [control.latitudePath, control.longitudePath];
  return 'payloadKey' in control && control.payloadKey ? [control.payloadKey] : [];
}

const longText =
  'Процесс управления разбит на одинаковые периоды времени, следующие друг за другом. Параметр задаёт длительность периода. В каждом периоде приводу будет выдана одна из следующих команд: ОТКРЫВАТЬ/ЗАКРЫВАТЬ/БЕЗДЕЙСТВОВАТЬ. Длительность команд ОТКРЫВАТЬ/ЗАКРЫВАТЬ в рамках данного периода будет рассчитываться встроенным ПИД алгоритмом устройства. При большой длительности периода команды выдаются реже, но большей длительности. При малой длительности периода команды выдаются чаще, но короткой длительности.';
const emergencyText =
  'Если датчик температуры отключен или неисправен, привод закроется и сразу же откроется на указанную величину. Как только датчик температуры снова начнёт передавать показания, устройство вернётся к обычному режиму управления.';

const resetCaption = 'Возврат всех настроек устройства и подключённых к нему датчиков к заводским значениям';
const resetText =
  'Все настройки системы, список подключённых устройств, программы, расписания и контакты оповещения будут удалены без возможности восстановления. Система перезагрузится и будет недоступна несколько минут. После этого её придётся настроить заново: подключить к Wi-Fi, добавить устройства и создать программы.';

/** A service action as it is, without its description, and with long texts. */
export const actionLooks = (action: ServiceAction): ServiceAction[] => [
  action,
  { ...action, description: undefined },
  { ...action, caption: resetCaption, description: resetText },
];

type Words = Pick<CatalogEntry, 'caption' | 'description'>;

/** What one of the three samples shows of a control. */
interface SampleLook {
  title: string;
  wording: (words: Words) => Words;
  /** The object's values that aren't the usual ones. */
  values?: (values: SampleValues, control: Control) => JsonMap | undefined;
}

const usualLook: SampleLook = { title: 'Обычный вариант', wording: (words) => words };
const emergencyLook: SampleLook = {
  title: usualLook.title,
  wording: () => ({ caption: 'Степень открытия в аварийном режиме', description: emergencyText }),
  // Written over the usual value. A control without a path keeps its usual values.
  values: (_, control) => ('path' in control ? { [control.path]: 50 } : undefined),
};
const plainLook: SampleLook = {
  title: 'Без описания',
  wording: ({ caption }) => ({ caption }),
  // When the control has no second values, the sample keeps the usual ones. The same holds for the
  // third values of the long look.
  values: ({ second }) => second,
};
const longLook: SampleLook = {
  title: 'Длинная подпись',
  wording: ({ caption }) => ({
    caption: `${caption} — дополнительная длинная подпись для проверки переноса строк`,
    description: longText,
  }),
  values: ({ third }) => third,
};
