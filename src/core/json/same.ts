import { isJsonMap, type Json } from './json';
import { entriesInOrder } from './order';

/** Whether nothing differs between two values, the order of members included. */
export function isSameJson(one: Json | undefined, other: Json | undefined): boolean {
  if (one === other) return true;
  if (Array.isArray(one) && Array.isArray(other))
    return one.length === other.length && one.every((item, i) => isSameJson(item, other[i]));
  if (!isJsonMap(one) || !isJsonMap(other)) return false;
  const [members, others] = [entriesInOrder(one), entriesInOrder(other)];
  return (
    members.length === others.length &&
    members.every(([key, value], i) => key === others[i]![0] && isSameJson(value, others[i]![1]))
  );
}
