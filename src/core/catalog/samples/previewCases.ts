/*
 * Builds sample objects for one type code, each put into a state that a gallery can show.
 * `previewCases` gives `CaseList` a callback that asks the `SampleMaker` for a sample, lets the
 * case's change edit it in place and pushes the result, so the order of calls is the order of the
 * returned array. Common cases come first, then those that `familyCases` holds for the widget
 * kind. Many cases are records from dotted paths to values, in which undefined means removal. The
 * catalog's statuses and the maker's reading status decide which cases a type gets.
 */
import { isJsonMap, type Json, type JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { offline } from '../../model/systemStatus';
import { isSingleHeating } from '../../model/typeCode';
import { type Catalog, currentCatalog } from '../catalog';
import { mapIn, textForm } from '../members';
import type { WidgetKind } from '../widgets';
import { indicatorPath, isMixingCircuit, put, remove, SampleMaker } from './sampleObject';

/** The groups of cases, with the titles that galleries show. */
export const caseGroups = {
  base: 'Основные',
  status: 'Статусы',
  labels: 'Подписи',
  numbers: 'Числа',
  locks: 'Блокировки',
  family: 'Семейство',
} as const;
export type CaseGroup = keyof typeof caseGroups;

/** A state in which galleries show a type. */
export interface PreviewCase {
  id: string;
  title: string;
  sample: JsonMap;
  group: CaseGroup;
}

/** The states in which galleries show a type: normal data, every status, missing and extreme values. */
export function previewCases(type: number, catalog: Catalog = currentCatalog()): PreviewCase[] {
  const maker = new SampleMaker(type, catalog);
  const cases: PreviewCase[] = [];
  // A sample is requested for each case before its change runs, because the changes mutate what
  // they are given. Requesting one outside this callback and sharing it would carry the edits of
  // one case into the next.
  const list = new CaseList(maker, (group, id, title, change) => {
    const sample = maker.make();
    change(sample);
    cases.push({ id, title, sample, group });
  });
  addCommonCases(list);
  const kind = maker.widget?.kind;
  // A kind with no entry in `familyCases` keeps just the common cases. A type without a config
  // passes an empty map, so family functions can look up members without a check.
  if (kind) familyCases[kind]?.(list, catalog.config(type) ?? {});
  return cases;
}

/**
 * Edits the sample in place; nothing reads a return value.
 */
type Change = (sample: JsonMap) => void;

/**
 * Compared with the maker's type, not its widget kind, to decide whether the charge cases are
 * added.
 */
const battery = 0x1002001;
/** The states that some cases need, by the catalog's codes. */
const alarm = 8;
/**
 * Used in two ways: the plain status case of a boiler gets error data along with this code, and
 * `addBoilerErrors` runs only if the catalog lists the code for the type.
 */
const boilerError = 15;

class CaseList {
  constructor(
    readonly maker: SampleMaker,
    readonly add: (group: CaseGroup, id: string, title: string, change: Change) => void,
  ) {}

  /** A state in which the object has a value. */
  get valueStatus(): number | undefined {
    const { readingStatus, usualStatus, widget } = this.maker;
    // A status meant for readings wins. Only pressure widgets fall back to their usual status; for
    // other kinds the result is undefined, and the callers then skip the number, missing-value and
    // stale cases.
    return readingStatus ?? (widget?.kind === 'pressure' ? usualStatus : undefined);
  }

  /** Adds a case in which the object is in a state, with some values replaced, or removed if undefined. */
  status(
    group: CaseGroup,
    id: string,
    title: string,
    status: number,
    values: Readonly<Record<string, Json | undefined>> = {},
  ): void {
    // The status is set before the values, so a value given here has the last word. The case
    // "missing-value" depends on this: it sets a status that has a reading and then removes
    // `state.value`.
    this.add(group, id, title, (sample) => {
      this.maker.setStatus(sample, status);
      setValues(sample, values);
    });
  }

  /** Adds a case of the group "family". */
  family(id: string, title: string, change: Change): void {
    this.add('family', id, title, change);
  }

  /** Adds a case of the group "family" with some values replaced, or removed if undefined. */
  values(id: string, title: string, values: Readonly<Record<string, Json | undefined>>): void {
    this.family(id, title, (sample) => setValues(sample, values));
  }
}

/**
 * Keys are dotted paths, applied in the order in which they are written. Undefined and null
 * differ: undefined removes the member, while null is stored as a value, so "not sent" and "sent
 * empty" can be shown as separate cases.
 */
function setValues(sample: JsonMap, values: Readonly<Record<string, Json | undefined>>): void {
  for (const [path, value] of Object.entries(values)) {
    if (value === undefined) remove(sample, path);
    else put(sample, path, value);
  }
}

/**
 * Shared by the status case of a boiler and the error cases. Variants spread it into a new object
 * to replace single members, which leaves this one unchanged.
 */
const ignitionError = {
  display_code: 'E123',
  error: 123,
  text: 'Ошибка розжига котла',
  diagnostic: 'Ошибка розжига котла',
};

function addCommonCases(list: CaseList): void {
  addStatusCases(list);
  addLabelCases(list);
  addServiceCases(list);
  addNumberCases(list);
  addLockCases(list);
  // These cases belong to the group "family" but depend on one type code, so they are added here
  // and not through `familyCases`.
  if (list.maker.type === battery) addBatteryCases(list);
}

function addStatusCases(list: CaseList): void {
  // `add` can be taken out of the list because it is a property holding an arrow function. Methods
  // such as `status` use `this` and must be called on `list`.
  const { add, maker, valueStatus } = list;
  const isBoiler = maker.widget?.kind === 'boiler';
  add('base', 'normal', 'Обычные данные', () => {});
  // The whole `state` is replaced, not just its status, so no reading is left beside the unknown
  // code.
  add('status', 'unknown-status', 'Неизвестный код состояния (999)', (sample) => {
    sample.state = { status: 999 };
  });
  for (const { code, label } of maker.statuses.values()) {
    // A boiler in the error status would otherwise be shown without a description of the error.
    // The same code on another kind of widget gets no extra values.
    const error = isBoiler && code === boilerError ? { 'dashboard.errors.code': ignitionError } : {};
    list.status('status', `status-${code}`, `${label} (${code})`, code, error);
  }
  add('base', 'empty', 'Нет данных', (sample) => {
    // Members outside these paths, such as the name, stay, so the case shows an object that is
    // known but has sent no data. Boilers lose `settings` as well.
    for (const path of ['state', 'dashboard', 'network', ...(isBoiler ? ['settings'] : [])]) remove(sample, path);
  });
  if (valueStatus !== undefined)
    list.status('base', 'missing-value', 'Статус без показания', valueStatus, { 'state.value': undefined });
  // The cases below need the offline status, so a type whose catalog lacks it stops here. A case
  // that doesn't need that status has to go above this line.
  if (!maker.statuses.has(offline)) return;
  list.status('base', 'offline', 'Нет связи', offline);
  // Puts the maker's reading back after the offline status is set, so an old number stands beside
  // a lost connection. It needs a type that can have a value at all.
  if (valueStatus !== undefined)
    list.status('base', 'stale', 'Нет связи + старое число', offline, { 'state.value': maker.reading });
}

/** Adds long texts, and the names, colours and units that users choose. */
function addLabelCases(list: CaseList): void {
  const { info, readingStatus, statuses, usualStatus } = list.maker;
  const longName = 'Очень длинное название объекта и системы отопления на втором этаже';
  list.add('labels', 'long-name', 'Длинное название', (sample) => put(sample, 'name', longName));

  const codes = [...statuses.values()].filter((status) => status.isCustomizable).map((status) => status.code);
  // Prefers the usual status if users can customize it, else takes the first customizable one.
  // With codes 3 and 5, a usual status of 5 gives 5 and a usual status of 9 gives 3. With no such
  // codes, the name and colour cases are skipped.
  const shownCode = codes.find((code) => code === usualStatus) ?? codes[0];
  if (shownCode !== undefined) {
    // Makes a map with a text for each customizable code, not just for the one shown. The codes
    // become string keys.
    const forEachCode = (text: (code: number, index: number) => string) =>
      Object.fromEntries(codes.map((code, index) => [code, text(code, index)]));
    // The map is passed as one value at `path`, and the object is put into `shownCode` so that a
    // customized status is the one on display.
    const customized = (id: string, title: string, path: string, values: JsonMap) =>
      list.status('labels', id, title, shownCode, { [path]: values });
    if (info.hasCustomNames) {
      const names = forEachCode((code) => `Своя подпись ${code}`);
      const longNames = forEachCode((code) => `Очень длинная пользовательская подпись состояния объекта ${code}`);
      customized('custom-name', 'Свои подписи статусов', 'customization.name', names);
      customized('long-status', 'Длинные подписи статусов', 'customization.name', longNames);
    }
    if (info.hasCustomColors) {
      const palette = ['0bc40b', '195a19', 'ff8800', '7b1fa2'];
      // Colours repeat after the fourth code: index 4 gives 4 % 4 = 0, the first colour again. The
      // remainder stays within the palette, which is why the non-null assertion holds.
      const colors = forEachCode((_, index) => palette[index % palette.length]!);
      customized('custom-color', 'Свои цвета статусов', 'customization.color', colors);
    }
  }

  // A unit is shown beside a reading, so these cases need a status that has one. The check uses
  // `readingStatus` and not `valueStatus`, which leaves out the fallback for pressure widgets.
  if (!info.hasCustomUnit || readingStatus === undefined) return;
  const unit = (id: string, title: string, text: string) =>
    list.status('labels', id, title, readingStatus, { 'customization.unit': text });
  unit('custom-unit', 'Своя единица измерения', 'А');
  unit('long-unit', 'Длинная единица измерения', 'м³/час');
}

function addNumberCases(list: CaseList): void {
  const { maker, valueStatus } = list;
  if (valueStatus === undefined) return;
  // Sets the status together with the number, so that the object is in a state in which a value is
  // expected.
  const number = (id: string, title: string, value: number) =>
    list.status('numbers', `value-${id}`, title, valueStatus, { 'state.value': value });
  number('zero', 'Ноль', 0);
  number('negative', 'Отрицательное число', -12.5);
  number('100', 'Ровно 100', 100);
  // The top of the scale comes from the maker, so this case and the next one follow the type: a
  // top of 10 gives 10 and 35. Where the top is 100, this case has the same value as "value-100"
  // under another id.
  number('scale-max', 'Верх шкалы', maker.scaleTop);
  number('over-scale', 'Выше шкалы', maker.scaleTop + 25);
  number('large', 'Большое число', 123456.78);
  number('precision', 'Точность показаний', 22.4567);
  // NaN has no form in JSON. The sample must reach the gallery as an object, since
  // `JSON.stringify` would turn the value into null.
  number('nan', 'NaN', Number.NaN);
}

function addLockCases({ add }: CaseList): void {
  // The object and its link to a program have separate flags, so each case sets both and leaves at
  // most one true. `Object.assign` is shallow: it replaces the whole `links` member and doesn't
  // merge into it.
  const lock = (id: string, title: string, blocked: boolean, program: boolean) =>
    add('locks', id, title, (sample) =>
      Object.assign(sample, { blocked, used_in_program: true, links: { program: { blocked: program } } }),
    );
  lock('blocked-object', 'Блокировка объекта', true, false);
  lock('blocked-link', 'Блокировка связи с программой', false, true);
  lock('used-in-program', 'В программе, без блокировки', false, false);
}

function addBatteryCases(list: CaseList): void {
  const { readingStatus, statuses } = list.maker;
  if (readingStatus === undefined) return;
  // The status is the one for readings unless the call names another, as the low-charge alarm
  // does. Values outside 0 to 100 are included on purpose, to show how a display handles them.
  const charge = (id: string, title: string, value: number, status = readingStatus) =>
    list.status('family', `battery-${id}`, title, status, { 'state.value': value });
  charge('empty', 'АКБ 0 %', 0);
  charge('1', 'АКБ 1 %', 1);
  charge('half', 'АКБ 50 %', 50);
  charge('fraction', 'АКБ 99,4 %', 99.4);
  charge('full', 'АКБ 100 %', 100);
  charge('over', 'АКБ 120 %', 120);
  charge('negative', 'АКБ −5 %', -5);
  // An alarm status without a reading would have no number to show, so the case depends on the
  // catalog marking it with `hasReading`.
  if (statuses.get(alarm)?.hasReading) charge('low-alarm', 'АКБ 5 %, тревога', 5, alarm);
}

/** Adds cases for the indicators of battery and links, and for the back of a tile. */
function addServiceCases(list: CaseList): void {
  const { indicators } = list.maker;
  for (const kind of indicators) {
    const path = indicatorPath(kind);
    // The loop includes both ends: lora gets the four levels 0 to 3, other indicators the five
    // levels 0 to 4.
    const top = kind === 'lora' ? 3 : 4;
    for (let level = 0; level <= top; level++)
      list.values(`indicator-${kind}-${level}`, `Индикатор ${kind}: ${level}/${top}`, { [path]: level });
    list.values(`indicator-${kind}-missing`, `Индикатор ${kind}: данных нет`, { [path]: undefined });
    // The state is read from `network`, where the battery has no channel, so it gets no offline
    // case. State 1 stands for a lost connection here and 0 for a working one.
    if (kind !== 'battery')
      list.values(`indicator-${kind}-offline`, `Индикатор ${kind}: нет связи`, { [`network.${kind}.state`]: 1 });
  }
  // Both members have to go, because the indicators take their data from the network as well as
  // from the power supply.
  list.values('indicators-missing', 'Служебных индикаторов нет', { network: undefined, power: undefined });
  // Picks lora if the type already shows wifi, otherwise wifi. The channel gets both a state and a
  // level, so that the data alone is enough to show it.
  const extra = indicators.includes('wifi') ? 'lora' : 'wifi';
  list.values('indicators-extra-channel', 'Дополнительный канал из данных', {
    [`network.${extra}.state`]: 0,
    [`network.${extra}.level.bars`]: 3,
  });
  list.values('details-missing', 'Оборот: нет подключения и версии', { connection: undefined, versions: undefined });
  list.values('details-long', 'Оборот: длинные значения', {
    'connection.address': 2147483647,
    'connection.channel': 2147483647,
    'versions.main.software': 'QelvoControl_очень_длинная_версия_прошивки_20261207_release_candidate',
  });
}

/**
 * Kinds are optional here. The functions are declared further down, which works because function
 * declarations are hoisted; the constants they use are read when a case list is built, after the
 * module has loaded.
 */
const familyCases: Partial<Record<WidgetKind, (list: CaseList, config: JsonMap) => void>> = {
  boiler: addBoilerCases,
  circuit: addCircuitCases,
  multiCircuit: addMultiCircuitCases,
  system: addSystemCases,
  energy: addEnergyCases,
  program: addProgramCases,
  mixer: addMixerCases,
};

const boilerReadings = [
  'dashboard.heating.temperature',
  'dashboard.heating.pressure',
  'dashboard.burner.modulation',
  'dashboard.dhw.temperature',
  'dashboard.dhw.consumption',
];

/**
 * Gives a record that makes `setValues` remove each of the paths.
 */
const without = (paths: readonly string[]) => Object.fromEntries(paths.map((path) => [path, undefined]));

function addBoilerCases(list: CaseList): void {
  addBoilerActivities(list);
  addBoilerReadings(list);
  addBoilerControls(list);
  addBoilerModes(list);
  addBoilerTargets(list);
  if (list.maker.statuses.has(boilerError)) addBoilerErrors(list);
}

/** Adds all combinations of what a boiler can do at a time. */
function addBoilerActivities(list: CaseList): void {
  const parts = { burner: 'горелка', heating: 'отопление', dhw: 'ГВС' };
  const names = Object.keys(parts) as (keyof typeof parts)[];
  const activity = (name: string) => `dashboard.${name}.is_active`;
  // Each bit of the mask stands for one part, in the order of `names`. Mask 5 is binary 101, so it
  // selects burner and dhw and gives the id "boiler-active-burner-dhw". A fourth part would need a
  // limit of 16 and another entry in the list of ids.
  for (let mask = 0; mask < 8; mask++) {
    const active = names.filter((_, bit) => mask & (1 << bit));
    // The number of active parts picks the form of the id: none, a single name, two joined names,
    // or "all". With no active part `active[0]` is undefined, but then index 0 picks "none".
    const id = ['none', active[0], active.join('-'), 'all'][active.length];
    const title = active.map((name) => parts[name]).join(', ') || 'ничего';
    const values = Object.fromEntries(names.map((name) => [activity(name), active.includes(name)]));
    list.values(`boiler-active-${id}`, `Активно: ${title}`, values);
  }
  list.values('boiler-active-missing', 'Активность не пришла', without(names.map(activity)));
}

function addBoilerReadings(list: CaseList): void {
  // Covers both ends of the scale and the thresholds in between. `scale` adds a sixth case in
  // which the reading is absent.
  const steps = [
    ['min', 'минимум', 0],
    ['30', 'порог 30', 30],
    ['50', 'порог 50', 50],
    ['75', 'порог 75', 75],
    ['max', 'максимум', 100],
  ] as const;
  const scale = (id: string, title: string, path: string) => {
    for (const [key, label, value] of steps)
      list.values(`boiler-${id}-${key}`, `${title}: ${label}`, { [path]: value });
    list.values(`boiler-${id}-missing`, `${title}: нет`, { [path]: undefined });
  };
  scale('modulation', 'Модуляция', 'dashboard.burner.modulation');
  scale('temperature', 'Теплоноситель', 'dashboard.heating.temperature');

  // Gives one number to all the boiler readings at once, whatever their units, to test how much
  // room the figures take.
  const each = (value: number) => Object.fromEntries(boilerReadings.map((path) => [path, value]));
  list.values('boiler-numbers-zero', 'Показания: нули', each(0));
  list.values('boiler-numbers-large', 'Показания: большие числа', each(1234.5));
  list.values('boiler-numbers-missing', 'Показания: нет', without(boilerReadings));
}

function addBoilerControls(list: CaseList): void {
  // Both setpoints are present and differ, so the case shows which of them is used when mode 1
  // controls by air.
  list.values('boiler-control-air', 'Управление: по воздуху', {
    'settings.coolant.mode': 1,
    'settings.air.setpoint': 21,
    'settings.coolant.setpoint': 60,
  });
  list.values('boiler-control-pza', 'Управление: ПЗА', { 'settings.coolant.mode': 2 });
  list.values('boiler-control-bypass', 'Управление: байпас', { 'settings.global.bypass': true });
  // Sets two reasons for overriding the normal mode together, to show which of them takes
  // precedence.
  list.values('boiler-control-program-bypass', 'Программа и байпас одновременно', {
    blocked: true,
    'settings.global.bypass': true,
  });
  list.values('boiler-mode-missing', 'Режим: missing', { 'settings.coolant.mode': undefined });
  list.values('boiler-mode-unknown', 'Режим: unknown', { 'settings.coolant.mode': 999 });
  list.values('boiler-settings-missing', 'Настройки не пришли', { settings: undefined });
  list.values('boiler-dashboard-missing', 'Показания не пришли', { dashboard: undefined });
  // Readings, settings and the global switch change together, so that no part of the sample still
  // describes hot water.
  list.values('boiler-without-dhw', 'ГВС не подключено', {
    'dashboard.dhw': undefined,
    'settings.dhw': undefined,
    'settings.global.dhw': false,
  });
  // Each reading is absent, null and negative in turn while the others stay normal: five paths by
  // three variants make 15 cases. The path is part of the id, so renaming one changes the ids.
  for (const path of boilerReadings)
    for (const [key, value] of Object.entries({ missing: undefined, null: null, negative: -12.5 }))
      list.values(`boiler-field-${path}-${key}`, `${path}: ${key}`, { [path]: value });
  for (const [key, value] of Object.entries({ min: 0, max: 100, missing: undefined }))
    list.values(`boiler-air-target-${key}`, `По воздуху: цель ${key}`, {
      'settings.coolant.mode': 1,
      'settings.air.setpoint': value,
    });
}

function addBoilerModes(list: CaseList): void {
  // Each state is a change and not a record of values, because going offline has to pass through
  // the maker's `setStatus`.
  const states: Record<string, Change> = {
    program: (sample) => put(sample, 'blocked', true),
    bypass: (sample) => put(sample, 'settings.global.bypass', true),
    off: (sample) => put(sample, 'settings.global.coolant', false),
    offline: (sample) => list.maker.setStatus(sample, offline),
  };
  // Three modes by four states give 12 cases, such as "boiler-mode-2-bypass". The mode is written
  // explicitly each time, so a case doesn't depend on the sample's default mode.
  for (const mode of [0, 1, 2])
    for (const [key, change] of Object.entries(states))
      list.family(`boiler-mode-${mode}-${key}`, `Режим ${mode} · ${key}`, (sample) => {
        put(sample, 'settings.coolant.mode', mode);
        change(sample);
      });
  list.values('boiler-control-coolant', 'Управление: по теплоносителю', { 'settings.coolant.mode': 0 });
}

function addBoilerTargets(list: CaseList): void {
  // The part name is used both in the ids and in the settings paths, so `dhw` and `coolant` must
  // match the member names in the data.
  for (const part of ['dhw', 'coolant']) {
    const target = (key: string, title: string, value: number | undefined) =>
      list.values(`boiler-${part}-target-${key}`, `${part}: ${title}`, { [`settings.${part}.setpoint`]: value });
    list.values(`boiler-${part}-off`, `${part}: выключено`, { [`settings.global.${part}`]: false });
    target('missing', 'цель не пришла', undefined);
    target('min', 'цель на границе min', 30);
    target('max', 'цель на границе max', 80);
  }
}

function addBoilerErrors(list: CaseList): void {
  // An undefined code removes all of `dashboard.errors`, while a given one replaces just its
  // `code` member. The object is in the error status either way, so "missing" shows an error with
  // nothing to explain it.
  const error = (id: string, title: string, code: JsonMap | undefined) =>
    list.family(`boiler-error-${id}`, `Ошибка: ${title}`, (sample) => {
      list.maker.setStatus(sample, boilerError);
      if (code) put(sample, 'dashboard.errors.code', code);
      else remove(sample, 'dashboard.errors');
    });
  const overheat = 'Перегрев теплоносителя';
  const long =
    'Ошибка розжига: нет пламени после трёх попыток. Проверьте подачу газа, давление в магистрали, электрод розжига и дымоход, затем сбросьте ошибку.';
  error('display-code', 'код дисплея', ignitionError);
  // Without a display code the number 123 is what remains to identify the error.
  error('raw', 'только сырой код', { ...ignitionError, display_code: null });
  error('empty-display', 'пустой код дисплея', { display_code: '', error: 45, text: overheat, diagnostic: overheat });
  error('no-code', 'без кода', { display_code: null, error: null, text: null });
  error('long-text', 'длинное описание', { ...ignitionError, text: long, diagnostic: long });
  error('missing', 'данных нет', undefined);
}

function addCircuitCases(list: CaseList): void {
  const { type, modes } = list.maker;
  const coolant = 'dashboard.sensors.coolant_mixer';
  // The first case removes the actual temperature but leaves 41.5 in the coolant sensor, so a
  // display that mixes up the two is easy to spot. The next two tell a null sensor from an absent
  // one.
  if (isMixingCircuit(type)) {
    list.values('coolant-without-actual', 'Теплоноситель без факта', {
      'dashboard.actual': undefined,
      [coolant]: 41.5,
    });
    list.values('coolant-null', 'Теплоноситель пустой', { [coolant]: null });
    list.values('coolant-absent', 'Поля теплоносителя нет', { [coolant]: undefined });
  }
  // The index is the code of the kind, 0 or 1. The setting gets the opposite code, 1 - kind, so
  // the case shows that the reported kind counts: for kind 0 the setting says 1.
  for (const [kind, title] of ['комбинированный', 'только по запросу'].entries()) {
    list.values(`circuit-kind-${kind}`, `Режим нагрева: ${title}`, {
      'dashboard.mode.kind': kind,
      'settings.global.mode': 1 - kind,
    });
    // Here the reported kind is absent and the setting holds the code itself, so the same title
    // should be reached through the setting.
    list.values(`circuit-kind-fallback-${kind}`, `Режим нагрева из настройки: ${kind}`, {
      'dashboard.mode.kind': undefined,
      'settings.global.mode': kind,
    });
  }
  if (modes) {
    // The whole `dashboard.mode` is replaced, so `kind` disappears from it too. Global and current
    // get the same code to avoid a mixed state.
    for (const { value, label } of modes.options)
      list.values(`circuit-mode-${value}`, `Режим: ${label}`, { 'dashboard.mode': { global: value, current: value } });
    list.values('circuit-mode-unknown', 'Режим: неизвестный код', { 'dashboard.mode': { global: 99, current: 99 } });
    list.values('circuit-mode-missing', 'Режим: нет', { 'dashboard.mode': undefined });
  }
  list.values('circuit-heating-on', 'Нагрев: идёт', { 'dashboard.heating': true });
  list.values('circuit-heating-off', 'Нагрев: нет', { 'dashboard.heating': false });
  list.values('circuit-heating-missing', 'Нагрев: не пришёл', { 'dashboard.heating': undefined });
  list.values('circuit-circulation-off', 'Циркуляция: нет', { 'dashboard.coolant.circulation': false });
  list.values('circuit-circulation-missing', 'Циркуляция: не пришла', { 'dashboard.coolant': undefined });
  const standard = (id: string, title: string, value: Json) =>
    list.family(`circuit-mode-setpoint-${id}`, `Уставка режима: ${title}`, (sample) => {
      // The edit below is made through this map, so it relies on `readJsonPath` returning the
      // sample's own map. A sample without `settings.standard` stays as it is.
      const preset = readJsonPath(['settings', 'standard'], sample, 'map');
      // The setpoint of a preset comes in two shapes, a map with a `value` or a plain value. The
      // shape found is kept, because `presetOf` in the reported changes also reads both.
      if (isJsonMap(preset?.setpoint)) preset.setpoint.value = value;
      else if (preset) preset.setpoint = value;
    });
  standard('fraction', 'дробная', 21.5);
  standard('missing', 'нет, регулятора нет', null);
  list.values('circuit-setpoint-missing', 'Уставка: нет', { 'dashboard.setpoint': undefined });
  // The numbers agree with each other: mode 1 uses the economy preset of 20, and 20 + 1.5 gives
  // the setpoint 21.5.
  list.values('circuit-temporary-shift', 'Временный сдвиг +1.5', {
    'dashboard.mode.global': 1,
    'dashboard.setpoint.economy.value': 20,
    'dashboard.setpoint.temporary.delta': 1.5,
    'dashboard.setpoint.value': 21.5,
  });
  if (isSingleHeating(type)) {
    const ownSetpoint = 'dashboard.setpoint.temporary.value';
    // The same target is used in the three cases below, while the own setpoint is equal to it,
    // different from it or absent. That shows which of the two numbers ends up on display.
    const target = { 'dashboard.setpoint.value': 25.5 };
    list.values('circuit-own', 'Режим «Своё»', {
      'dashboard.mode.global': 7,
      'dashboard.mode.current': 7,
      ...target,
      [ownSetpoint]: 25.5,
    });
    list.values('circuit-own-different', 'Своё 19, цель 25.5', { [ownSetpoint]: 19, ...target });
    list.values('circuit-own-missing', 'Своё: нет, цель 25.5', { [ownSetpoint]: undefined, ...target });
  }
  list.values('circuit-actual-missing', 'Факт: нет', { 'dashboard.actual': undefined });
  list.values('circuit-temperatures-missing', 'Уставка и факт: нет', {
    'dashboard.setpoint': undefined,
    'dashboard.temporary': undefined,
    'dashboard.actual': undefined,
  });
  list.values('circuit-actual-negative', 'Факт: минус', { 'dashboard.actual': -5.5 });
}

function addMultiCircuitCases(list: CaseList): void {
  list.values('multi-no-cascade', 'Без каскада', { 'dashboard.cascade': undefined });
  // The list of circuits and the count of active ones are cleared together; otherwise the sample
  // would report active circuits that it doesn't have.
  list.values('multi-no-circuits', 'Контуров нет', { 'dashboard.children': [], 'dashboard.statistic.active': 0 });
  list.values('multi-mixed', 'Смешанный режим', { 'dashboard.mode.current': 8 });
  list.values('multi-idle', 'Контуры: все выключены', { 'dashboard.statistic.active': 0 });
  // The count is a fixed 4, so it has to be kept in step with the number of circuits in the
  // sample.
  list.values('multi-all-active', 'Контуры: все работают', { 'dashboard.statistic.active': 4 });
  list.values('multi-hydro-missing', 'Гидрострелка: нет показания', {
    'dashboard.sensors.hydraulic_separator': undefined,
  });
  // An empty cascade is not the same as an absent one: here the cascade exists but has sent no
  // readings, unlike in "multi-no-cascade".
  list.values('multi-cascade-empty', 'Каскад: нет показаний', { 'dashboard.cascade': {} });
}

function addSystemCases(list: CaseList): void {
  // Each row names a channel and its counterpart. To leave one channel online, the other must be
  // set to state 1 explicitly, since the sample may have both connected.
  for (const [key, name, other] of [
    ['wifi', 'Wi-Fi', 'gsm'],
    ['gsm', 'GSM', 'wifi'],
  ]) {
    list.values(`system-${key}-online`, `На связи только ${name}`, {
      [`network.${key}.state`]: 0,
      [`network.${other}.state`]: 1,
    });
    list.values(`system-${key}-offline`, `${name}: нет связи`, { [`network.${key}.state`]: 1 });
    list.values(`system-${key}-missing`, `${name}: данных нет`, { [`network.${key}`]: undefined });
  }
  // Gives wifi and gsm the same value, so that the result doesn't depend on which channel a
  // display prefers.
  const both = (member: string, value: Json | undefined) => ({
    [`network.wifi.${member}`]: value,
    [`network.gsm.${member}`]: value,
  });
  list.values('system-network-offline', 'Оба канала без связи', both('state', 1));
  list.values('system-network-missing', 'Сети нет в данных', { network: undefined });
  for (const [key, label, bars] of [
    ['0', '0', 0],
    ['1', '1', 1],
    ['4', '4', 4],
    ['over', 'больше 4', 9],
  ] as const)
    list.values(`system-bars-${key}`, `Уровень сигнала: ${label}`, both('level.bars', bars));
  // Removes the whole `level` member of both channels, not just the bars inside it.
  list.values('system-bars-missing', 'Уровень сигнала: нет', both('level', undefined));
  const operator = 'network.gsm.name';
  const message = 'network.gsm.last_message';
  list.values('system-operator-empty', 'Оператор: пусто', { [operator]: '' });
  list.values('system-message-empty', 'Сообщение: пусто', { [message]: '' });
  list.values('system-text-missing', 'Оператор и сообщение: нет', { [operator]: undefined, [message]: undefined });
  list.values('system-operator-long', 'Оператор: длинное название', {
    [operator]: 'Оператор сотовой связи с очень длинным названием',
  });
  list.values('system-message-long', 'Сообщение: длинное', {
    [message]:
      'Баланс на счёте 150 рублей 45 копеек. Подключена услуга «Интернет для устройств», следующее списание 12 числа. Пополните счёт заранее, чтобы система оставалась на связи.',
  });
}

function addEnergyCases(list: CaseList): void {
  const { maker } = list;
  const phases = (power: number, voltage: number, current: number) => {
    // The three phases refer to this one object, so code that later edits a phase of the sample in
    // place could change the others too.
    const phase = { power, voltage, current };
    return { a: phase, b: phase, c: phase };
  };
  // Sets the counter reading and the electrical values together. It doesn't go through
  // `list.status`, because a type without a reading status should still get the values.
  const counted = (id: string, title: string, reading: number, values: JsonMap) =>
    list.family(`energy-${id}`, `Значения: ${title}`, (sample) => {
      if (maker.readingStatus !== undefined) sample.state = { status: maker.readingStatus, value: reading };
      setValues(sample, values);
    });
  list.values('energy-month-no-limit', 'Месяц: лимит отключён', { 'settings.notifications.monthly.enabled': false });
  // Sets the expense alone, so the title holds as long as the monthly limit in the sample is
  // enabled and below 340.
  list.values('energy-month-over-limit', 'Месяц: лимит превышен', { 'dashboard.month_expense': 340 });
  list.values('energy-month-missing', 'Месяц: расход не пришёл', { 'dashboard.month_expense': undefined });
  list.values('energy-phases-full', 'Фазы: все', {});
  // Shows two ways for a phase to be incomplete: b is absent, while c is present with null power
  // and no voltage or current.
  list.values('energy-phases-partial', 'Фазы: часть отсутствует', {
    'dashboard.phases.b': undefined,
    'dashboard.phases.c': { power: null },
  });
  // The total goes together with the phases, so nothing is left to show. The next case removes
  // just the total and keeps the phases, from which a sum could still be worked out.
  list.values('energy-phases-missing', 'Фазы: нет', {
    'dashboard.phases': undefined,
    'dashboard.total_power': undefined,
  });
  list.values('energy-total-missing', 'Сумма мощности: нет', { 'dashboard.total_power': undefined });
  counted('zero', 'нули', 0, { 'dashboard.phases': phases(0, 0, 0), 'dashboard.total_power': 0 });
  // The total matches the phases: 3 × 123456 = 370368. Change both together.
  counted('large', 'большие', 9876543.21, {
    'dashboard.phases': phases(123456, 400.5, 308.3),
    'dashboard.total_power': 370368,
  });
}

function addProgramCases(list: CaseList, config: JsonMap): void {
  // The condition for showing the reset comes from the type's config, so the samples follow the
  // catalog. Without a condition there is nothing to switch, and no cases are added.
  const when = mapIn(mapIn(config, 'reset') ?? {}, 'when');
  if (!when) return;
  const path = textForm(when.path);
  // Writes the value that the condition compares with, which makes it true; the next case removes
  // the same path. A condition without `equals` would make this case remove the path as well.
  list.values('program-reset-visible', 'Сброс реакции доступен', { [path]: when.equals });
  list.values('program-reset-hidden', 'Сброс реакции скрыт', { [path]: undefined });
}

function addMixerCases(list: CaseList): void {
  // The output is varied over both ends and the middle of its percentage range, then removed,
  // while the setpoint and the temperature keep their sample values.
  const output = 'dashboard.voltage.output';
  for (const value of [0, 50, 100])
    list.values(`mixer-output-${value}`, `Смеситель: выход ${value} %`, { [output]: value });
  list.values('mixer-output-missing', 'Смеситель: выход не пришёл', { [output]: undefined });
  list.values('mixer-setpoint-missing', 'Смеситель: цель не пришла', { 'settings.coolant.setpoint': undefined });
  list.values('mixer-temperature-missing', 'Смеситель: факт не пришёл', { 'dashboard.coolant.value': undefined });
}
