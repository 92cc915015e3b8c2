import { compareStructural as isEqual } from 'mobx';
import { isJsonMap, type Json, type JsonMap } from './json';
import { putMember, removeMember } from './order';

/**
 * Three-way merge: applies the changes from `before` to `after` to the newer value `now`, member by member, and keeps
 * the other changes in it. Undefined stands for a missing value.
 */
export function mergeChanges<T extends Json>(
  before: T | undefined,
  after: T | undefined,
  now: T | undefined,
): T | undefined;
export function mergeChanges(before: Json | undefined, after: Json | undefined, now: Json | undefined) {
  if (isEqual(before, after)) return now;
  if (!isJsonMap(after) || !isJsonMap(now)) return after;
  const oldMembers = isJsonMap(before) ? before : {};
  const merged: JsonMap = { ...now };
  for (const key of new Set([...Object.keys(oldMembers), ...Object.keys(after)])) {
    const value = mergeChanges(oldMembers[key], after[key], now[key]);
    if (value === undefined) removeMember(merged, key);
    else putMember(merged, key, value);
  }
  return merged;
}
