import { kinds } from './kinds';

/** What can be wired to an input for any contact, in the order of the choice; `name` is the key of its text. */
export const inputSensors = [417, 738, 1441, 1473, 1537, 1665, 1697, 1761, 1857].map((type) => ({
  type,
  name: kinds.get(type)!.name,
}));
