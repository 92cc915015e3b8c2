import { basicShapes } from './basicShapes';
import { shapeOf } from './shapes';

export function hasIcon(name: string): boolean {
  return basicShapes.has(name) || shapeOf(name) !== undefined;
}
