import { type ObjectKind, typeCode } from '../core/model/typeCode';
import type { CloudObject } from '../core/objects/cloudObject';
import { lazy } from '../ui/navigation/lazy';
import type { AppNavigator } from '../ui/navigation/navigator';

const ObjectPage = lazy(() => import('../features/object/ObjectPage'));

/** Preloads the code of the object page. */
export const prepareObjectPage = () => void ObjectPage.load()?.catch(() => undefined);

/** Opens an object's page; resolves when the user leaves it. */
export async function showObject(
  navigator: AppNavigator,
  target: CloudObject | { id: number; kind?: ObjectKind },
  tab?: string,
): Promise<void> {
  const object = 'type' in target ? target : undefined;
  const kind = 'type' in target ? typeCode(target.type).kind : target.kind;
  await navigator.push(ObjectPage, { id: target.id, kind, object, tab }, { title: object?.name });
}
