import { isJsonMap, type Json, type JsonMap } from './json';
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
  const membersOf = (map: JsonMap) => entriesInOrder(map).filter(([key]) => key !== ignoredKey);
  const [members, otherMembers] = [membersOf(one), membersOf(other)];
  return (
    members.length === otherMembers.length &&
    members.every(([key, value], i) => {
      const [otherKey, otherValue] = otherMembers[i]!;
      return key === otherKey && isSameJson(value, otherValue, ignoredKey);
    })
  );
}
