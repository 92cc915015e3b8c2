/*
 * Works out the patches that a device would send back after a command, from the object's present
 * data and the command's payload. Mode, shift, setpoint and boiler model commands have rules of
 * their own in `reportedChanges`. Other commands go to `valueChanges`, which splits the payload
 * into leaves and uses the catalog's controls to find where each value is stored. The object is
 * only read; the caller gets a list of operations.
 */
import { isJsonMap, type Json, type JsonMap } from '../../json/json';
import type { PatchOperation } from '../../json/patches';
import { readJsonPath } from '../../json/read';
import {
  boilerModelCommand,
  boilerProtocolCommand,
  resetBoilerErrorCommand,
  selectModeCommand,
  setpointCommand,
  settingsCommand,
  shiftSetpointCommand,
} from '../../model/commandCodes';
import { connected } from '../../model/systemStatus';
import { type Catalog, currentCatalog } from '../catalog';
import { type Control, tileControls } from '../controls';
import { settingsSections } from '../settings';
import { switchedValue } from '../switches';

/**
 * Names the member that holds the preset of a mode, both in `dashboard.setpoint` and in
 * `settings`.
 */
const modes: Readonly<Record<number, string>> = { 1: 'economy', 2: 'standard', 3: 'comfort' };

/** The changes that a device reports after it has carried out a command. */
export function reportedChanges(
  object: JsonMap,
  command: number,
  payload: JsonMap,
  catalog: Catalog = currentCatalog(),
): PatchOperation[] {
  const instance = { id: object.id ?? null };
  // The default also applies when undefined is passed, so a member absent from the payload is
  // reported as null.
  const change = (jsonpath: string, value: Json = null): PatchOperation => ({ jsonpath, value, instance });
  switch (command) {
    case selectModeCommand:
      // A mode that is not a number leaves the switch and is handled like an ordinary payload
      // below.
      if (typeof payload.mode !== 'number') break;
      return modeChanges(object, payload.mode, change);
    case shiftSetpointCommand:
      return shiftChanges(object, payload.delta, change);
    case setpointCommand:
      return [
        change('dashboard.setpoint.temporary.value', payload.value),
        change('dashboard.setpoint.value', payload.value),
      ];
    case boilerModelCommand:
    case boilerProtocolCommand: {
      // `type` belongs to the object itself and the other members to `dashboard.boiler`. A payload
      // of { type: 5, model: 2 } gives `dashboard.boiler.model` = 2 and then `type` = 5.
      const { type: protocol, ...boiler } = payload;
      const boilerChanges = Object.entries(boiler).map(([name, code]) => change(`dashboard.boiler.${name}`, code));
      return protocol === undefined ? boilerChanges : [...boilerChanges, change('type', protocol)];
    }
  }
  const changes = valueChanges(object, command, payload, catalog, change);
  const isBoiler = catalog.widgetOf(Number(object.type))?.kind === 'boiler';
  // Only an empty payload counts as a reset of the error. With members in it, the command just
  // reports their values.
  const clearsError = command === resetBoilerErrorCommand && !Object.keys(payload).length && isBoiler;
  return clearsError ? [change('state.status', connected), ...changes] : changes;
}

type MakeChange = (jsonpath: string, value?: Json) => PatchOperation;

const numberIn = (object: JsonMap, path: string) => readJsonPath(path.split('.'), object, 'number');

/** The temperature of a mode. */
function presetOf(object: JsonMap, mode: number | undefined): number | undefined {
  // A mode without a name here, such as 7, leads to no preset, and the callers then report no new
  // setpoint.
  const name = modes[mode ?? 0];
  return (
    numberIn(object, `dashboard.setpoint.${name}.value`) ??
    numberIn(object, `settings.${name}.setpoint.value`) ??
    numberIn(object, `settings.${name}.setpoint`)
  );
}

function modeChanges(object: JsonMap, mode: number, change: MakeChange): PatchOperation[] {
  // The temporary shift goes back to 0 because the setpoint added below is the bare preset of the
  // new mode.
  const changes = [
    change('dashboard.mode.global', mode),
    change('dashboard.mode.current', mode),
    change('dashboard.setpoint.temporary.delta', 0),
  ];
  const setpoint = presetOf(object, mode);
  return setpoint === undefined ? changes : [...changes, change('dashboard.setpoint.value', setpoint)];
}

function shiftChanges(object: JsonMap, delta: Json | undefined, change: MakeChange): PatchOperation[] {
  const shift = change('dashboard.setpoint.temporary.delta', delta);
  const setpoint = presetOf(object, numberIn(object, 'dashboard.mode.global'));
  if (setpoint === undefined || typeof delta !== 'number') return [shift];
  // The shift is added to the preset, not to the current setpoint, so repeated shifts don't add
  // up: with a preset of 20, a delta of 1.5 gives 21.5 and a later delta of 2 gives 22.
  return [shift, change('dashboard.setpoint.value', setpoint + delta)];
}

/** The changes by the controls that send the command. Values without a control are reported at the same path. */
function valueChanges(
  object: JsonMap,
  command: number,
  payload: JsonMap,
  catalog: Catalog,
  change: MakeChange,
): PatchOperation[] {
  const controls = controlsOf(catalog, Number(object.type));
  const listPaths =
    command === settingsCommand ? controls.flatMap((control) => (control.kind === 'circuits' ? control.path : [])) : [];
  return leavesOf(payload, listPaths).map(([parent, key, value]) => {
    // Members of a circuit list are reported by key under the list's path, where null means that
    // the member is deleted. They skip the search for a control.
    if (listPaths.includes(parent))
      return { ...change(parent, value), operation: value === null ? 'delete' : 'add', key };
    const path = parent ? `${parent}.${key}` : key;
    // A control without a command of its own stands for its value in any command.
    const control = controls.find(
      (known) =>
        'payloadKey' in known && known.payloadKey === path && [command, settingsCommand].includes(known.command),
    );
    if (!control || !('path' in control)) return change(path, value);
    // A toggle with `onStatuses` stores a number and not a boolean, so its new value is worked out
    // from the number now at that path.
    const isSwitch = control.kind === 'toggle' && control.onStatuses.length > 0;
    if (!isSwitch) return change(control.path, value);
    return change(control.path, switchedValue(control, value === true, numberIn(object, control.path)));
  });
}

function controlsOf(catalog: Catalog, type: number): Control[] {
  // Tile controls stand first, and `find` takes the first match, so they win over a settings entry
  // with the same payload key.
  const entries = catalog.view(type, settingsSections).flatMap((section) => section.groups.flat());
  return [...catalog.view(type, tileControls), ...entries.map((entry) => entry.control)];
}

/** The leaf values of a payload: path of the parent, key and value. Members of the given lists count as leaves. */
function leavesOf(map: JsonMap, listPaths: readonly string[], parent = ''): [string, string, Json][] {
  return Object.entries(map).flatMap(([key, value]) => {
    // An empty map is a leaf, or it would vanish from the result. { a: { b: 1, c: {} } } gives
    // ["a", "b", 1] and ["a", "c", {}].
    const isBranch = isJsonMap(value) && Object.keys(value).length > 0 && !listPaths.includes(parent);
    return isBranch ? leavesOf(value, listPaths, parent ? `${parent}.${key}` : key) : [[parent, key, value]];
  });
}
