import { isJsonMap, type Json } from './json';
import { entriesInOrder } from './order';

/**
 * Whether two values are equal, including the order of members.
 * @param ignoredKey a member that may differ, at any depth
 */
export function isSameJson(one: Json | undefined, other: Json | undefined, ignoredKey?: string): boolean {
  if (one === other) return true;
  if (Array.isArray(one) && Array.isArray(other))
    return one.length === other.length && one.every((item, i) => isSameJson(item, other[i], ignoredKey));
  if (!isJsonMap(one) || !isJsonMap(other)) return false;
  const [members, others] = [one, other].map((map) => entriesInOrder(map).filter(([key]) => key !== ignoredKey));
  return (
    members!.length === others!.length &&
    members!.every(([key, value], i) => key === others![i]![0] && isSameJson(value, others![i]![1], ignoredKey))
  );
}
