import { basicShapes } from '../src/ui/icons/basicShapes';
import { shapeOf } from '../src/ui/icons/shapes';

export function hasIcon(name: string): boolean {
  return basicShapes.has(name) || shapeOf(name) !== undefined;
}
