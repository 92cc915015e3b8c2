import { mdiLock } from '@mdi/js';

const shapes: Readonly<Record<string, string>> = { 'qci-lock': mdiLock };

export function shapeOf(name: string): string | undefined {
  return Object.hasOwn(shapes, name) ? shapes[name] : undefined;
}
