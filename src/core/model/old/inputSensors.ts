import { kinds } from './kinds';

/** The sensors that can be wired to a universal contact input, in the order of the picker. `name` is a text key. */
export const inputSensors = [417, 738, 1441, 1473, 1537, 1665, 1697, 1761, 1857].map((type) => ({
  type,
  name: kinds.get(type)!.name,
}));
