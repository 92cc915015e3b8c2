/** The names of all items. Items that share a name get their number after it. */
export function uniqueNames<T>(
  all: readonly T[],
  nameOf: (one: T) => string,
  numberOf: (one: T) => string | undefined,
): string[] {
  const names = all.map(nameOf);
  const isNamesake = (name: string) => names.indexOf(name) !== names.lastIndexOf(name);
  return all.map((one, at) => [names[at], isNamesake(names[at]!) && numberOf(one)].filter(Boolean).join(' '));
}
