interface Keeper<K, V> {
  get(key: K): V | undefined;
  set(key: K, value: V): unknown;
}

export function getOrCreate<K, V>(all: Keeper<K, V>, key: K, make: () => V): V {
  let found = all.get(key);
  if (found === undefined) all.set(key, (found = make()));
  return found;
}
