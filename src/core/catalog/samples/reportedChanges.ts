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
import type { Control } from '../controls';
import { settingsSections, tileControls } from '../settings';
import { switchedValue } from '../switches';

const modes: Readonly<Record<number, string>> = { 1: 'economy', 2: 'standard', 3: 'comfort' };

/** The changes that a device reports after it has carried out a command. */
export function reportedChanges(
  object: JsonMap,
  command: number,
  payload: JsonMap,
  catalog: Catalog = currentCatalog(),
): PatchOperation[] {
  const type = Number(object.type);
  const instance = { id: object.id ?? null };
  const change = (jsonpath: string, value: Json = null): PatchOperation => ({ jsonpath, value, instance });
  const numberAt = (path: string) => readJsonPath(path.split('.'), object, 'number');
  const presetOf = (mode: number | undefined) => {
    const name = modes[mode ?? 0];
    return (
      numberAt(`dashboard.setpoint.${name}.value`) ??
      numberAt(`settings.${name}.setpoint.value`) ??
      numberAt(`settings.${name}.setpoint`)
    );
  };

  if (command === selectModeCommand && typeof payload.mode === 'number') {
    const setpoint = presetOf(payload.mode);
    return [
      change('dashboard.mode.global', payload.mode),
      change('dashboard.mode.current', payload.mode),
      change('dashboard.setpoint.temporary.delta', 0),
      ...(setpoint === undefined ? [] : [change('dashboard.setpoint.value', setpoint)]),
    ];
  }
  if (command === shiftSetpointCommand) {
    const setpoint = presetOf(numberAt('dashboard.mode.global'));
    const { delta } = payload;
    const isKnown = setpoint !== undefined && typeof delta === 'number';
    return [
      change('dashboard.setpoint.temporary.delta', delta),
      ...(isKnown ? [change('dashboard.setpoint.value', setpoint + delta)] : []),
    ];
  }
  if (command === setpointCommand)
    return [
      change('dashboard.setpoint.temporary.value', payload.value),
      change('dashboard.setpoint.value', payload.value),
    ];

  if (command === boilerModelCommand || command === boilerProtocolCommand) {
    const { type: protocol, ...boiler } = payload;
    const boilerChanges = Object.entries(boiler).map(([name, code]) => change(`dashboard.boiler.${name}`, code));
    return protocol === undefined ? boilerChanges : [...boilerChanges, change('type', protocol)];
  }

  const controls = controlsOf(catalog, type);
  const listPaths =
    command === settingsCommand ? controls.flatMap((control) => (control.kind === 'circuits' ? control.path : [])) : [];
  const changes = leavesOf(payload, listPaths).map(([parent, key, value]) => {
    if (listPaths.includes(parent))
      return { operation: value === null ? 'delete' : 'add', jsonpath: parent, key, value, instance };
    const path = parent ? `${parent}.${key}` : key;
    const control = controls.find(
      (known) => 'payloadKey' in known && known.payloadKey === path && known.command === command,
    );
    if (!control || !('path' in control)) return change(path, value);
    const reportedValue =
      control.kind === 'toggle' && control.onStatuses.length
        ? switchedValue(control, value === true, numberAt(control.path))
        : value;
    return change(control.path, reportedValue);
  });
  const clearsError =
    command === resetBoilerErrorCommand && !Object.keys(payload).length && catalog.widgetOf(type)?.kind === 'boiler';
  return clearsError ? [change('state.status', connected), ...changes] : changes;
}

function controlsOf(catalog: Catalog, type: number): Control[] {
  const entries = catalog.view(type, settingsSections).flatMap((section) => section.groups.flat());
  return [...catalog.view(type, tileControls), ...entries.map((entry) => entry.control)];
}

/** The leaf values of a payload: path of the parent, key and value. Members of the given lists count as leaves. */
function leavesOf(map: JsonMap, listPaths: readonly string[], parent = ''): [string, string, Json][] {
  return Object.entries(map).flatMap(([key, value]) => {
    const isBranch = isJsonMap(value) && Object.keys(value).length > 0 && !listPaths.includes(parent);
    return isBranch ? leavesOf(value, listPaths, parent ? `${parent}.${key}` : key) : [[parent, key, value]];
  });
}
