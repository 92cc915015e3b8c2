/** The names of all items. Items that share a name get their number after it. */
export function uniqueNames<T>(
  items: readonly T[],
  nameOf: (one: T) => string,
  numberOf: (one: T) => string | undefined,
): string[] {
  const names = items.map(nameOf);
  const isNamesake = (name: string) => names.indexOf(name) !== names.lastIndexOf(name);
  return items.map((one, at) => [names[at], isNamesake(names[at]!) && numberOf(one)].filter(Boolean).join(' '));
}
