import type { Json, JsonMap } from './json';

/** Leaves out the members without a value, such as optional parameters of a request. */
export const definedMembers = (members: Readonly<Record<string, Json | undefined>>): JsonMap =>
  Object.fromEntries(Object.entries(members).filter((entry): entry is [string, Json] => entry[1] !== undefined));
