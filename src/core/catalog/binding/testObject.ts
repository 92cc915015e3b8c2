import { Foreground } from '../../api/foreground';
import type { Json, JsonMap } from '../../json/json';
import { OperationLog } from '../../log/operationLog';
import { typeKey } from '../../model/typeCode';
import { Notices } from '../../notices';
import { CloudObject } from '../../objects/cloudObject';
import { applyObjectEvent } from '../../objects/objectEvents';
import { type ObjectServices, ObjectStore } from '../../objects/objectStore';
import { runCatalog } from '../catalog';
import { parseCatalog } from '../parseCatalog';
import { smallDocument, smallType } from '../smallDocument';
import { typeRules } from './typeRules';

/**
 * For tests: opens an object of a type with this config. Its commands are accepted, but stay pending until `finish`.
 */
export function openTestObject(config: JsonMap = {}, json: JsonMap = {}) {
  const type = Number(json.type ?? 0x1018001);
  runCatalog(parseCatalog(JSON.stringify(smallDocument([smallType(typeKey(type), config)]))));
  const notices = new Notices();
  const foreground = new Foreground({ isActive: true });
  const services = { access: { epoch: 0 }, operations: new OperationLog(), notices, rules: typeRules, foreground };
  const store = new ObjectStore(services as ObjectServices);
  const object = new CloudObject({ id: 5, type, access: { permission: 3 }, state: { status: 7 }, ...json });
  const sent: { id: number; command: number; data: JsonMap }[] = [];
  const send = async (id: number, command: number, data: JsonMap) => {
    sent.push({ id, command, data });
    return { command_id: `c${sent.length}` };
  };
  store.openObject(object, { subscribe: false, send });
  /** Reports the result of the nth command, counted from 1. */
  const finish = (number: number, result: Json = { code: 0 }) =>
    applyObjectEvent(object, 'delete', { commands: { [`c${number}`]: result } });
  return { object, store, notices, foreground, sent, finish };
}

/** A config whose only section has these settings. */
export const withSettings = (...entries: JsonMap[]): JsonMap => ({
  settings: [{ id: 'all', caption: 'one', groups: [entries] }],
});
