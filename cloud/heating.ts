import { reportedChanges } from '../src/core/catalog/samples/reportedChanges';
import type { Json, JsonMap } from '../src/core/json/json';
import type { PatchOperation } from '../src/core/json/patches';
import { readJsonPath, valueIn } from '../src/core/json/read';
import { catalog } from './catalog';
import type { Home } from './home';
import { cellOf } from './oldHeating';

const boiler = 0x1024;
const programmeOfCircuits = 0x2006;
const boilerCircuit = 0x2007;
const hotWater = 0x2008;
const houseCircuits = [0x2005, 0x2009, 0x200a];

const states = { off: 23, heatsHouse: 26, heatsWater: 27, idle: 29, waits: 37, cascade: 41, serves: 43, holds: 49 };
/** The states between which a boiler changes by itself. */
const usualStates = [states.off, states.heatsHouse, states.heatsWater, states.idle];
const modes = ['off', 'economy', 'standard', 'comfort'];
const bySchedule = 6;
const setMode = 34;

const familyOf = ({ type }: JsonMap) => Number(type) >> 12;
const isConsumer = (object: JsonMap) => [hotWater, ...houseCircuits].includes(familyOf(object));
const followsWeek = (object: JsonMap) => valueIn(object, 'dashboard.mode.global') === bySchedule;
/** The mode in force; for circuits that follow their week, that of its current cell. */
const modeOf = (circuit: JsonMap) =>
  followsWeek(circuit) ? cellOf(valueIn(circuit, 'settings.schedule')) : valueIn(circuit, 'dashboard.mode.global');

/** Updates a home's heating after a change: circuits follow their mode, boilers burn while a circuit needs heat. */
export function settleHeating(home: Home, changed: JsonMap, updates: readonly PatchOperation[]) {
  const family = familyOf(changed);
  if (family === programmeOfCircuits) return passOnMode(home, changed, updates);
  if (![boiler, boilerCircuit, hotWater, ...houseCircuits].includes(family)) return;
  if (isConsumer(changed)) obeyMode(home, changed);
  if (family !== boiler) followPreset(home, changed, updates);

  const neighbours = [...home.objects.values()].filter(({ system_id: system }) => system === changed.system_id);
  const consumers = neighbours.filter(isConsumer);
  const heats = (object: JsonMap) => valueIn(object, 'dashboard.heating') === true;
  const forWater = consumers.some((object) => familyOf(object) === hotWater && heats(object));
  const forHouse = consumers.some((object) => familyOf(object) !== hotWater && heats(object));
  for (const object of neighbours) {
    if (familyOf(object) === boilerCircuit) runBoilerCircuit(home, object, forHouse || forWater);
    // Without circuits a boiler heats the house by itself.
    if (familyOf(object) === boiler) runBoiler(home, object, forHouse || !consumers.length, forWater);
  }
  const programme = home.objects.get(Number(changed.parent_id));
  const circuits = neighbours.filter(({ parent_id: parent }) => parent === programme?.id);
  if (programme && family !== boiler) sumUp(home, programme, circuits.filter(heats).length);
}

/** Updates circuits that follow their week: its next cell can have another mode. */
export function followWeeks(home: Home) {
  for (const object of home.objects.values()) if (followsWeek(object)) settleHeating(home, object, []);
}

/** Passes a new mode of the programme on to all its circuits. */
function passOnMode(home: Home, programme: JsonMap, updates: readonly PatchOperation[]) {
  const mode = updates.find(({ jsonpath }) => jsonpath === 'dashboard.mode.global')?.value;
  if (mode === undefined) return;
  for (const circuit of home.objects.values()) {
    if (circuit.parent_id !== programme.id) continue;
    const changes = reportedChanges(circuit, setMode, { mode }, catalog);
    home.update(Number(circuit.id), changes);
    settleHeating(home, circuit, changes);
  }
}

/** Updates the circuits' programme: its count of active ones, its cascade. */
function sumUp(home: Home, programme: JsonMap, active: number) {
  const { cascade, waits } = states;
  if (valueIn(programme, 'dashboard.statistic') !== undefined)
    updateValues(home, programme, { 'dashboard.statistic.active': active });
  for (const path of ['state.status', 'dashboard.cascade.status'])
    if ([cascade, waits].includes(Number(valueIn(programme, path))))
      updateValues(home, programme, { [path]: active ? cascade : waits });
}

function obeyMode(home: Home, circuit: JsonMap) {
  const isOn = modeOf(circuit) !== 0;
  const wasOn = valueIn(circuit, 'state.status') !== states.off;
  if (isOn === wasOn) return;
  const hasRequest = valueIn(circuit, 'dashboard.heat_request.out') !== undefined;
  const request = readJsonPath(['settings', 'heat_request', 'setpoint'], circuit, 'number') ?? 0;
  updateValues(home, circuit, {
    'state.status': isOn ? states.holds : states.off,
    'dashboard.heating': isOn,
    'dashboard.coolant.circulation': isOn,
    ...(hasRequest && { 'dashboard.heat_request.out': isOn ? request : 0 }),
  });
}

/** Sets the target to the temperature of the mode in force, plus the user's temporary shift. */
function followPreset(home: Home, circuit: JsonMap, updates: readonly PatchOperation[]) {
  const path = `settings.${modes[Number(modeOf(circuit))]}.setpoint.value`;
  const preset = valueIn(circuit, path);
  if (typeof preset !== 'number' || !(followsWeek(circuit) || updates.some(({ jsonpath }) => jsonpath === path)))
    return;
  const shift = Number(valueIn(circuit, 'dashboard.setpoint.temporary.delta') ?? 0);
  updateValues(home, circuit, { 'dashboard.setpoint.value': preset + shift });
}

/** Runs a boiler's own circuit while others need heat. */
function runBoilerCircuit(home: Home, circuit: JsonMap, isAsked: boolean) {
  const isOn = modeOf(circuit) !== 0;
  updateValues(home, circuit, {
    'state.status': !isOn ? states.off : isAsked ? states.serves : states.waits,
    'dashboard.heating': isOn && isAsked,
    'dashboard.coolant.circulation': isOn && isAsked,
  });
}

function runBoiler(home: Home, object: JsonMap, forHouse: boolean, forWater: boolean) {
  const status = Number(valueIn(object, 'state.status'));
  if (!usualStates.includes(status)) return;
  const mayHeat = valueIn(object, 'settings.global.coolant') !== false;
  const mayHeatWater = valueIn(object, 'settings.global.dhw') !== false;
  const heatsHouse = mayHeat && forHouse;
  const heatsWater = mayHeatWater && forWater && !heatsHouse;
  const burns = heatsHouse || heatsWater;
  updateValues(home, object, {
    'state.status': heatsHouse
      ? states.heatsHouse
      : heatsWater
        ? states.heatsWater
        : mayHeat || mayHeatWater
          ? states.idle
          : states.off,
    'dashboard.burner.is_active': burns,
    'dashboard.burner.modulation': burns ? Number(valueIn(object, 'dashboard.burner.modulation')) || 68 : 0,
    'dashboard.heating.is_active': heatsHouse,
    'dashboard.dhw.is_active': heatsWater,
  });
}

/** Updates those values that have changed. */
function updateValues(home: Home, object: JsonMap, values: Readonly<Record<string, Json>>) {
  const updates = Object.entries(values)
    .filter(([path, value]) => valueIn(object, path) !== value)
    .map(([path, value]): PatchOperation => ({ jsonpath: `$.${path}`, operation: 'update', value }));
  if (updates.length) home.update(Number(object.id), updates);
}
