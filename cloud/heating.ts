import { reportedChanges } from '../src/core/catalog/samples/reportedChanges';
import type { Json, JsonMap } from '../src/core/json/json';
import type { PatchOperation } from '../src/core/json/patches';
import { readJsonPath, valueIn } from '../src/core/json/read';
import { catalog } from './catalog';
import { commandCodes, families, familyOf, states } from './codes';
import type { Home } from './home';
import { currentCell, nextTime } from './weeks';

const { boiler, boilerCircuit, hotWaterCircuit } = families;
const houseCircuits: readonly number[] = [families.heating, families.mixingCircuit, families.directCircuit];

/** The states between which a boiler changes by itself. */
const boilerStates: readonly number[] = [states.disabled, states.heatsHouse, states.heatsWater, states.idle];
const cascadeStates: readonly number[] = [states.inCascade, states.waitsForRequest];
/** The states of circuits whose mode lets them heat nothing. */
const restStates: readonly number[] = [states.disabled, states.summer];
const modes = ['off', 'economy', 'standard', 'comfort'];
const summer = 4;
const bySchedule = 6;

const usesHeat = (object: JsonMap) => [hotWaterCircuit, ...houseCircuits].includes(familyOf(object));
const isHeating = (object: JsonMap) => valueIn(object, 'dashboard.heating') === true;
const followsSchedule = (object: JsonMap) => valueIn(object, 'dashboard.mode.global') === bySchedule;
/** The mode in force; for circuits that follow their week, that of its current cell. */
const modeOf = (circuit: JsonMap) =>
  followsSchedule(circuit)
    ? currentCell(valueIn(circuit, 'settings.schedule'))
    : valueIn(circuit, 'dashboard.mode.global');

/** Updates a home's heating after a change: circuits follow their mode, boilers burn while a circuit needs heat. */
export function settleHeating(home: Home, changedObject: JsonMap, updates: readonly PatchOperation[]) {
  const family = familyOf(changedObject);
  if (family === families.multiHeating) {
    setModeOfCircuits(home, changedObject, updates);
    orderCascade(home, changedObject);
  } else if (family === boiler) runBoilers(home, changedObject.system_id);
  else if (family === boilerCircuit || usesHeat(changedObject)) {
    if (usesHeat(changedObject)) applyMode(home, changedObject);
    applyPreset(home, changedObject, updates);
    planDisinfection(home, changedObject);
    runBoilers(home, changedObject.system_id);
    updateProgramme(home, changedObject.parent_id);
  }
}

/** Reports when a tank is next heated against legionella. */
function planDisinfection(home: Home, circuit: JsonMap) {
  if (valueIn(circuit, 'settings.antilegionella.enabled') !== true) return;
  const next = nextTime(Number(valueIn(circuit, 'settings.antilegionella.time') ?? 0));
  if (valueIn(circuit, 'dashboard.antilegionella.next') !== next)
    home.set(Number(circuit.id), 'dashboard.antilegionella.next', next);
}

/** Runs the boilers of a controller, and their own circuits, as its other circuits need heat. */
function runBoilers(home: Home, systemId: Json | undefined) {
  const objects = [...home.objects.values()].filter((object) => object.system_id === systemId);
  const consumers = objects.filter(usesHeat);
  const waterNeedsHeat = consumers.some((object) => familyOf(object) === hotWaterCircuit && isHeating(object));
  const houseNeedsHeat = consumers.some((object) => familyOf(object) !== hotWaterCircuit && isHeating(object));
  for (const object of objects) {
    if (familyOf(object) === boilerCircuit) runBoilerCircuit(home, object, houseNeedsHeat || waterNeedsHeat);
    // Without circuits a boiler heats the house by itself.
    if (familyOf(object) === boiler) runBoiler(home, object, houseNeedsHeat || !consumers.length, waterNeedsHeat);
  }
}

/** Updates circuits that follow their week: its next cell can have another mode. */
export function followSchedules(home: Home) {
  for (const object of home.objects.values()) if (followsSchedule(object)) settleHeating(home, object, []);
}

/** Passes a new mode of the programme on to all its circuits. */
function setModeOfCircuits(home: Home, programme: JsonMap, updates: readonly PatchOperation[]) {
  const mode = updates.find(({ jsonpath }) => jsonpath === 'dashboard.mode.global')?.value;
  if (mode === undefined) return;
  for (const circuit of home.objects.values()) {
    if (circuit.parent_id !== programme.id) continue;
    const changes = reportedChanges(circuit, commandCodes.setMode, { mode }, catalog);
    home.update(Number(circuit.id), changes);
    settleHeating(home, circuit, changes);
  }
}

/** Reports the cascade's boilers in the order of the settings; those that aren't in it come last. */
function orderCascade(home: Home, programme: JsonMap) {
  const circuits = readJsonPath(['settings', 'cascade', 'circuits'], programme, 'map');
  if (!circuits) return;
  const order = readJsonPath(['settings', 'cascade', 'order'], programme, 'list') ?? [];
  const boilers = [...new Set([...order, ...Object.keys(circuits).map(Number)])].filter((id) => circuits[String(id)]);
  if (String(boilers) !== String(valueIn(programme, 'dashboard.cascade.order')))
    home.set(Number(programme.id), 'dashboard.cascade.order', boilers);
}

/** Updates the circuits' programme: its count of active ones, its cascade. */
function updateProgramme(home: Home, programmeId: Json | undefined) {
  const programme = home.objects.get(Number(programmeId));
  if (!programme) return;
  const circuits = [...home.objects.values()].filter(({ parent_id: parent }) => parent === programme.id);
  const activeCircuits = circuits.filter(isHeating).length;
  if (valueIn(programme, 'dashboard.statistic') !== undefined)
    updateValues(home, programme, { 'dashboard.statistic.active': activeCircuits });
  for (const path of ['state.status', 'dashboard.cascade.status'])
    if (cascadeStates.includes(Number(valueIn(programme, path))))
      updateValues(home, programme, { [path]: activeCircuits ? states.inCascade : states.waitsForRequest });
}

/** The state of a circuit that nothing else stops. In summer, only hot water is heated. */
function stateByMode(circuit: JsonMap): number {
  const mode = modeOf(circuit);
  if (mode === 0) return states.disabled;
  return mode === summer && familyOf(circuit) !== hotWaterCircuit ? states.summer : states.holdsTemperature;
}

function applyMode(home: Home, circuit: JsonMap) {
  const status = stateByMode(circuit);
  const previousStatus = Number(valueIn(circuit, 'state.status'));
  const isOn = !restStates.includes(status);
  if (status === previousStatus || (isOn && !restStates.includes(previousStatus))) return;
  const hasRequest = valueIn(circuit, 'dashboard.heat_request.out') !== undefined;
  const request = readJsonPath(['settings', 'heat_request', 'setpoint'], circuit, 'number') ?? 0;
  updateValues(home, circuit, {
    'state.status': status,
    'dashboard.heating': isOn,
    'dashboard.coolant.circulation': isOn,
    ...(hasRequest && { 'dashboard.heat_request.out': isOn ? request : 0 }),
  });
}

/** Sets the target to the temperature of the mode in force, plus the user's temporary shift. */
function applyPreset(home: Home, circuit: JsonMap, updates: readonly PatchOperation[]) {
  const path = `settings.${modes[Number(modeOf(circuit))]}.setpoint.value`;
  const preset = valueIn(circuit, path);
  if (typeof preset !== 'number' || !(followsSchedule(circuit) || updates.some(({ jsonpath }) => jsonpath === path)))
    return;
  const shift = Number(valueIn(circuit, 'dashboard.setpoint.temporary.delta') ?? 0);
  updateValues(home, circuit, { 'dashboard.setpoint.value': preset + shift });
}

function boilerCircuitState(isOn: boolean, isHeatNeeded: boolean): number {
  if (!isOn) return states.disabled;
  return isHeatNeeded ? states.servesRequest : states.waitsForRequest;
}

/** Runs a boiler's own circuit while others need heat. */
function runBoilerCircuit(home: Home, circuit: JsonMap, isHeatNeeded: boolean) {
  const isOn = modeOf(circuit) !== 0;
  updateValues(home, circuit, {
    'state.status': boilerCircuitState(isOn, isHeatNeeded),
    'dashboard.heating': isOn && isHeatNeeded,
    'dashboard.coolant.circulation': isOn && isHeatNeeded,
  });
}

function runBoiler(home: Home, object: JsonMap, houseNeedsHeat: boolean, waterNeedsHeat: boolean) {
  const status = Number(valueIn(object, 'state.status'));
  if (!boilerStates.includes(status)) return;
  const mayHeat = valueIn(object, 'settings.global.coolant') !== false;
  const mayHeatWater = valueIn(object, 'settings.global.dhw') !== false;
  const heatsHouse = mayHeat && houseNeedsHeat;
  const heatsWater = mayHeatWater && waterNeedsHeat && !heatsHouse;
  const isBurning = heatsHouse || heatsWater;
  updateValues(home, object, {
    'state.status': boilerState(heatsHouse, heatsWater, mayHeat || mayHeatWater),
    'dashboard.burner.is_active': isBurning,
    'dashboard.burner.modulation': isBurning ? Number(valueIn(object, 'dashboard.burner.modulation')) || 68 : 0,
    'dashboard.heating.is_active': heatsHouse,
    'dashboard.dhw.is_active': heatsWater,
  });
}

function boilerState(heatsHouse: boolean, heatsWater: boolean, isEnabled: boolean): number {
  if (heatsHouse) return states.heatsHouse;
  if (heatsWater) return states.heatsWater;
  return isEnabled ? states.idle : states.disabled;
}

/** Updates those values that have changed. */
function updateValues(home: Home, object: JsonMap, values: Readonly<Record<string, Json>>) {
  const updates = Object.entries(values)
    .filter(([path, value]) => valueIn(object, path) !== value)
    .map(([path, value]): PatchOperation => ({ jsonpath: `$.${path}`, operation: 'update', value }));
  if (updates.length) home.update(Number(object.id), updates);
}
