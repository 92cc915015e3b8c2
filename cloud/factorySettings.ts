import type { Control } from '../src/core/catalog/controls';
import { settingsSections } from '../src/core/catalog/settings';
import type { Json, JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { setJsonAtPath } from '../src/core/json/write';
import { catalog } from './catalog';

const contactSlots = 5;
const hour = 3600;

/** Adds the factory value of each setting that the object has no value for. */
export function addFactorySettings(object: JsonMap): void {
  const sections = catalog.view(Number(object.type), settingsSections);
  for (const { control } of sections.flatMap(({ groups }) => groups.flat()))
    for (const [path, value] of factoryValues(control))
      if (path !== undefined && value !== undefined && valueIn(object, path) === undefined)
        setJsonAtPath(object, path.split('.'), value);
}

function factoryValues(control: Control): [path: string | undefined, value: Json | undefined][] {
  switch (control.kind) {
    case 'toggle':
      return [[control.path, control.fallback ?? false]];
    case 'select':
      return [[control.path, control.fallback]];
    case 'number':
      return [[control.path, control.fallback ?? control.min]];
    case 'time':
      return [[control.path, 3 * hour]];
    case 'clock':
      return [[control.path, Math.trunc(Date.now() / 1000)]];
    case 'range':
      return [
        [control.lower?.path, control.min],
        [control.upper?.path, control.max],
      ];
    case 'contacts':
      return [
        [control.path, Object.fromEntries(Array.from({ length: contactSlots }, (_, slot) => [slot, noContact()]))],
      ];
    case 'schedule': {
      const [night, day] = control.options.map(({ value }) => Number(value));
      const slots = control.slot === 'hour' ? 24 : 48;
      const isDay = (slot: number) => slot >= (7 / 24) * slots && slot < (22 / 24) * slots;
      return [[control.path, Array.from({ length: 7 * slots }, (_, cell) => (isDay(cell % slots) ? day! : night!))]];
    }
    default:
      return [];
  }
}

const noContact = (): JsonMap => ({ name: '', phone: '', notifications: {} });
