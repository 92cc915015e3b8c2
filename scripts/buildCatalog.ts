// Joins the sources of the built-in object catalog into one document and checks it as the app would.
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import attention from '../assets/schema/source/attention';
import filters from '../assets/schema/source/filters';
import icons from '../assets/schema/source/icons';
import tabs from '../assets/schema/source/menu/tabs';
import { type FamilySource, Text } from '../assets/schema/source/source';
import states from '../assets/schema/source/states';
import { parseCatalog } from '../src/core/catalog/parseCatalog';
import type { Json, JsonMap } from '../src/core/json/json';

type Modules<T> = Record<string, { default: T }>;

const root = new URL('..', import.meta.url).pathname;
const target = `${root}assets/schema/catalog.json`;

const families = import.meta.glob('../assets/schema/source/families/*.ts', { eager: true }) as Modules<FamilySource>;
const texts = import.meta.glob('../assets/schema/source/texts/*.ts', { eager: true }) as Modules<unknown>;
const sections = import.meta.glob('../assets/schema/source/menu/more/*.ts', { eager: true }) as Modules<unknown>;

export async function buildCatalog(): Promise<void> {
  const text = JSON.stringify(catalogDocument());
  parseCatalog(text);
  if (!existsSync(target) || readFileSync(target, 'utf8') !== text) writeFileSync(target, text);
}

/** The whole document. Wrong sources throw, with the name of their file. */
export function catalogDocument(): JsonMap {
  const book = new TextBook();
  const content = {
    format: 1,
    states: { states: book.take('states.ts', states) },
    icons: { objectIcons: icons },
    objects: joinFamilies(book),
    app: {
      minVersion: null,
      listFilters: filters,
      menu: { tabs: joinMenu(book) },
      attention: book.take('attention.ts', attention),
    },
    i18n: { keys: {} as JsonMap },
  };
  for (const [file, module] of inOrder(texts)) book.take(file, module.default);
  content.i18n.keys = book.keys;
  const contentHash = createHash('sha256').update(JSON.stringify(content)).digest('hex');
  return { ...content, revision: { ...lastCommit(), contentHash } };
}

function lastCommit(): JsonMap {
  const answer = execFileSync('git', ['log', '-1', '--format=%H %cI'], { cwd: root, encoding: 'utf8' });
  const [commit = '', builtAt = ''] = answer.trim().split(' ');
  return { channel: 'stable', ref: 'app', commit, builtAt };
}

const inOrder = <T>(modules: Modules<T>) =>
  Object.keys(modules)
    .sort()
    .map((path) => [path.replace(/^.*\/source\//, ''), modules[path]!] as const);

function joinMenu(book: TextBook): Json {
  const more = inOrder(sections).map(([file, module]) => book.take(file, module.default));
  return tabs.map((tab) => {
    const source = book.take('menu/tabs.ts', tab) as JsonMap;
    return tab.key === 'more' ? { ...source, sections: more } : source;
  });
}

function joinFamilies(book: TextBook): JsonMap {
  const groups: Record<string, JsonMap> = { devices: {}, programs: {} };
  const owners = new Map<string, string>();
  for (const [file, { default: family }] of inOrder(families)) {
    const types = family.types.map((type) => {
      const owner = owners.get(type.code);
      if (owner) throw new Error(`${file}: type ${type.code} stands in ${owner} too`);
      owners.set(type.code, file);
      return book.take(file, type);
    });
    const name = book.take(file, family.name);
    groups[family.group]![family.class] = { class: family.class, name, types };
  }
  return groups;
}

/** Collects the texts of the sources and leaves their keys in their places. */
class TextBook {
  readonly keys: Record<string, { ru: string; en: string }> = {};
  private readonly owners = new Map<string, string>();

  take(file: string, source: unknown): Json {
    if (source instanceof Text) return this.add(file, source);
    if (Array.isArray(source)) return source.map((item) => this.take(file, item));
    if (typeof source !== 'object' || source === null) return source as Json;
    const members = Object.entries(source).filter(([, value]) => value !== undefined);
    return Object.fromEntries(members.map(([name, value]) => [name, this.take(file, value)]));
  }

  private add(file: string, { key, ru, en }: Text): string {
    if (!ru || !en) throw new Error(`${file}: text "${key}" lacks its ${ru ? 'English' : 'Russian'}`);
    const known = this.keys[key];
    if (known && (known.ru !== ru || known.en !== en))
      throw new Error(`${file}: text "${key}" differs from that in ${this.owners.get(key)}`);
    this.keys[key] = { ru, en };
    this.owners.set(key, file);
    return key;
  }
}
