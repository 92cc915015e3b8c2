import { isJsonMap, type Json } from './json';
import { entriesInOrder } from './order';

/**
 * Whether nothing differs between two values, the order of members included.
 * @param besides a member that may differ, wherever it stands
 */
export function isSameJson(one: Json | undefined, other: Json | undefined, besides?: string): boolean {
  if (one === other) return true;
  if (Array.isArray(one) && Array.isArray(other))
    return one.length === other.length && one.every((item, i) => isSameJson(item, other[i], besides));
  if (!isJsonMap(one) || !isJsonMap(other)) return false;
  const [members, others] = [one, other].map((map) => entriesInOrder(map).filter(([key]) => key !== besides));
  return (
    members!.length === others!.length &&
    members!.every(([key, value], i) => key === others![i]![0] && isSameJson(value, others![i]![1], besides))
  );
}
