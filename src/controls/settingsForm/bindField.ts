import type { Bound } from '../../core/bound';
import type { Json } from '../../core/json/json';
import type { SettingsDocument } from '../../core/settings/settingsDocument';
import type { FormField, ItemHandler } from './form';

/** The time zone is restored if the cloud hasn't saved a change, since a wrong one affects every chart. */
const timezonePath = 'appearance.timezone';

/** Binds a field to its value in the document or on the phone. */
export function bindField(
  document: SettingsDocument,
  { id, path = '', handler }: FormField,
  showFailure: (failure: unknown) => void,
): Bound<Json> {
  const localValue = handler?.local;
  const key = localValue ? `local.${id}` : path;

  return {
    get value() {
      return localValue ? localValue.get() : document.get(path);
    },
    get isBusy() {
      return document.isBusy(key);
    },
    get isEnabled() {
      return !document.isBusy(key) && !(path && document.isEmpty);
    },
    set(value) {
      const change = localValue
        ? document.saveThrough(key, () => setLocalValue(localValue, value, document, path))
        : document.set(path, value);
      change.catch(showFailure);
    },
  };
}

/** Changes a value on the phone, and in the document if it has a path there. */
async function setLocalValue(
  localValue: NonNullable<ItemHandler['local']>,
  value: Json,
  document: SettingsDocument,
  path: string,
): Promise<void> {
  const oldValue = localValue.get();
  await localValue.set(value);
  if (!path) return;
  const storedValue = localValue.stored?.(value) ?? value;
  try {
    await document.set(path, storedValue);
  } catch (failure) {
    // The cloud may have reported the change before its answer got lost.
    if (path === timezonePath && document.get(path) !== storedValue) await localValue.set(oldValue);
    throw failure;
  }
}
