import catalogFile from '../../assets/schema/catalog.json?raw';
import { Foreground } from '../../src/core/api/foreground';
import { typeRules } from '../../src/core/catalog/binding/typeRules';
import { runCatalog } from '../../src/core/catalog/catalog';
import { parseCatalog } from '../../src/core/catalog/parseCatalog';
import { LocalCommands } from '../../src/core/catalog/samples/localCommands';
import { sampleObject } from '../../src/core/catalog/samples/sampleObject';
import type { JsonMap } from '../../src/core/json/json';
import { OperationLog } from '../../src/core/log/operationLog';
import type { Notices } from '../../src/core/notices';
import { CloudObject } from '../../src/core/objects/cloudObject';
import { applyObjectEvent } from '../../src/core/objects/objectEvents';
import { ObjectStore, type ObjectServices } from '../../src/core/objects/objectStore';

const neighbourTypes: [id: number, type: number, name: string][] = [
  [701, 0x2007001, 'Котёл'],
  [702, 0x2007001, 'Второй котёл'],
  [703, 0x2007001, 'Запасной котёл'],
  [704, 0x2008001, 'Горячая вода'],
  [12, 0x100c001, 'Гостиная'],
  [13, 0x1014001, 'Реле насоса'],
];

/** The objects that settings can refer to. */
export const neighbours = () =>
  neighbourTypes.map(([id, type, name]) => new CloudObject({ ...structuredClone(sampleObject(type)), id, name }));

/** Opens sample objects, and answers their commands on this page. */
export class SampleHome {
  readonly commands = new LocalCommands({ automatic: true });
  private readonly store: ObjectStore;

  constructor(notices: Notices) {
    runCatalog(parseCatalog(catalogFile));
    const foreground = new Foreground({ isActive: true });
    const services = { access: { epoch: 0 }, operations: new OperationLog(), notices, rules: typeRules, foreground };
    this.store = new ObjectStore(services as ObjectServices);
  }

  open(type: number, more: JsonMap = {}): CloudObject {
    const object = new CloudObject({ ...structuredClone(sampleObject(type)), ...more });
    const receive = (event: string, body: JsonMap) => {
      applyObjectEvent(object, event, body);
      return true;
    };
    this.commands.objects.set(object.id, { json: object.ownJson, receive });
    object.relatedObjects = [object, ...neighbours()];
    this.store.openObject(object, { subscribe: false, send: this.commands.send });
    return object;
  }

  close(object: CloudObject): void {
    this.store.closeObject(object);
  }
}
