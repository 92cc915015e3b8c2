import type { Json, JsonMap } from '../../src/core/json/json';
import { readJsonPath } from '../../src/core/json/read';
import { circuitsProgramme } from '../../src/core/model/kinds';
import { catalog, nameFor } from '../catalog';
import { commandCodes, families, familyOf, resultCodes, states } from '../codes';
import type { Command, Furniture, Payloads } from '../furniture';
import type { Home } from '../home';
import { oldStates } from '../oldCodes';
import type { OldHome } from '../oldHome';
import { cottage, cottageHeating, house, houseHeating, workshop } from '../sampleIds';

const gasBoiler = 10_011;
const electricBoiler = 10_012;

export function ann(home: Home) {
  home.set(house, 'dashboard.memory', { heating: 4 });

  const runningCircuit = {
    'state.status': states.servesRequest,
    'settings.global.mode': 1,
    'dashboard.actual': 52.3,
    'dashboard.setpoint.value': 55,
    'settings.economy.setpoint.value': 45,
    'settings.standard.setpoint.value': 55,
    'settings.comfort.setpoint.value': 65,
  };
  home.put(gasBoiler, 0x2007001, 'Gas boiler', houseHeating, { ...runningCircuit, 'settings.boiler_device.id': 610 });
  home.put(electricBoiler, 0x2007001, 'Electric boiler', houseHeating, runningCircuit);
  const order = [gasBoiler, electricBoiler];
  const cascade = { enabled: true, delay: 15, order, circuits: {} as JsonMap };
  for (const id of order) cascade.circuits[id] = { rotation: true };
  home.set(houseHeating, 'settings.cascade', cascade);
  home.set(houseHeating, 'dashboard.statistic.active', 5);
  home.set(houseHeating, 'dashboard.cascade.status', states.inCascade);
  home.set(houseHeating, 'dashboard.cascade.order', order);

  const heatRequest = { enabled: true, source_id: 0, source_cascade: true, mode: 2, correction: 5, setpoint: 60 };
  for (const [id, temperature] of [
    [652, 55],
    [641, 45],
    [647, 60],
  ] as const) {
    home.set(id, 'settings.heat_request', { ...heatRequest });
    home.set(id, 'dashboard.heat_request', { out: temperature });
  }

  // The sensors in the bedroom and in the bathroom are radio devices.
  for (const id of [518, 301]) {
    home.set(id, 'connection.port', 10);
    home.set(id, 'serial_number', `QR10-${String(id).padStart(6, '0')}`);
  }
}

const seconds = (date: string) => Date.parse(date) / 1000;

const controllers: Readonly<Record<number, JsonMap>> = {
  [cottage]: {
    system_name: 'Cottage',
    system_info_dev: 0x40,
    system_vermain: '2.6.12',
    system_vermain_ts: seconds('2024-08-12'),
    'info.info_vermain': 'Aug 12 2024',
  },
  [workshop]: {
    system_name: 'Workshop',
    system_info_dev: 0x31,
    system_vermain: '1.9.0',
    system_vermain_ts: seconds('2019-05-20'),
    'info.info_vermain': 'May 20 2019',
  },
};

export function otto(home: OldHome) {
  for (const [id, values] of Object.entries(controllers)) home.setAll(Number(id), values);
  home.set(3101, 'info.iface', { group: 1, port: 1 });
  home.set(3101, 'info.addr', 7);
  home.set(3101, 'state.state.val', oldStates.normal);

  home.put(cottageHeating, circuitsProgramme, 'Boiler room', cottage, {
    'state.status': { enabled: true, disabled: false, automatic_mode: true, manual_mode: false },
    'config.mode': 2,
    'config.flags.active': true,
  });
}

/** Families of circuits, which belong to a programme, not to a controller. */
const circuitFamilies: readonly number[] = [
  families.boilerCircuit,
  families.hotWaterCircuit,
  families.mixingCircuit,
  families.directCircuit,
];

/** The type to create. If the app names a family, the controller picks a type. */
const typeToCreate = (type: Json | undefined) =>
  catalog.types.has(Number(type)) ? Number(type) : catalog.families.get(Number(type))?.codes[0];

/** Creates a programme or a circuit, if the controller has room for it. */
const createProgramme: Command = (home, system, { type: requestedType, parent_id: parent }) => {
  const slots = readJsonPath(['dashboard', 'memory', 'heating'], system, 'integer');
  if (slots === 0) return { code: resultCodes.noRoom };
  const id = Math.max(...home.objects.keys()) + 1;
  const type = typeToCreate(requestedType)!;
  home.put(id, type, nameFor(type, home.language), Number(parent ?? system.id));
  if (slots !== undefined) home.set(Number(system.id), 'dashboard.memory.heating', slots - 1);
  return { code: resultCodes.done };
};

const noError = { display_code: null, error: null, text: null, diagnostic: null };

/** Clears a boiler's error. Its state changes as its catalog entry says. */
const resetError: Command = (home, { id }) => {
  home.set(Number(id), 'dashboard.errors.code', { ...noError });
  return undefined;
};

export const commands = {
  [commandCodes.resetError]: resetError,
  [commandCodes.createProgramme]: createProgramme,
};
export const oldCommands: Furniture['oldCommands'] = { send_system_name: {}, change_name_3x_device: {} };

const isBoolean = (value: Json) => typeof value === 'boolean';
const isText = (value: Json) => typeof value === 'string';

/** Payloads that any controller or device may take: exactly these members. */
const payloadMembers: Readonly<Record<number, Readonly<Record<string, (value: Json) => boolean>>>> = {
  [commandCodes.findNetworks]: {},
  [commandCodes.requestBalance]: {},
  [commandCodes.resetError]: {},
  [commandCodes.switch]: { state: isBoolean },
  [commandCodes.joinNetwork]: { ssid: isText, password: isText },
  [commandCodes.setMode]: { mode: (mode) => [0, 1, 2, 3, 4, 5, 6].includes(mode as number) },
  [commandCodes.chooseBoiler]: { brand: Number.isInteger, model: Number.isInteger, func: Number.isInteger },
  [commandCodes.reboot]: {},
  [commandCodes.resetAlarm]: {},
  [commandCodes.shiftSetpoint]: { delta: Number.isFinite },
  [commandCodes.setSetpoint]: { value: Number.isFinite },
  [commandCodes.updateFirmware]: {},
  [commandCodes.chooseBoilerAndProtocol]: {
    brand: Number.isInteger,
    model: Number.isInteger,
    func: Number.isInteger,
    type: Number.isInteger,
  },
  [commandCodes.updateWithDevices]: {},
};

export const payloads: Payloads = {
  ...Object.fromEntries(
    Object.entries(payloadMembers).map(([code, checks]) => [
      code,
      (payload: JsonMap) =>
        Object.keys(payload).length === Object.keys(checks).length &&
        Object.entries(checks).every(([name, isValid]) => name in payload && isValid(payload[name]!)),
    ]),
  ),
  [commandCodes.changeSettings]: (payload) => Object.keys(payload).length > 0,
  [commandCodes.createProgramme]: ({ type, parent_id: parent, ...unknownMembers }) =>
    !Object.keys(unknownMembers).length &&
    typeToCreate(type) !== undefined &&
    Number.isInteger(parent) === circuitFamilies.includes(familyOf({ type: type! })),
};
