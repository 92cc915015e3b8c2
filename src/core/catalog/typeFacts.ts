import type { TypeView } from './catalog';
import { mapIn, needed, textIn, wordingIn } from './members';

export const typeName: TypeView<string> = {
  empty: '',
  build: (config, { text }) => text(wordingIn(config, 'name') ?? ''),
};

/** Where a value that is still on its way is looked up first, by the path of the stored one. */
export const mirrors: TypeView<ReadonlyMap<string, string>> = {
  empty: new Map(),
  build: (config) => {
    const paths = mapIn(config, 'mirrors') ?? {};
    return new Map(Object.keys(paths).map((path) => [path, needed(textIn, paths, path)]));
  },
};
