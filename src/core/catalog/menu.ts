/*
 * Turns the menu of a catalog document into typed tabs, sections and items, and throws a
 * CatalogFormatError if it breaks a rule. Control runs from the outside in: parseMenu hands its
 * tabs to parseTab, which hands the header and sections to parseSection, which hands items to
 * parseItem. On the way down the callers pass a text that tells the place, so that a message can
 * name it. Repeated keys and names are looked for after the children have been parsed, so an error
 * inside a child is reported first. Condition words are only checked for their form while parsing;
 * menuConditionsHold evaluates them with a function from its caller.
 */
import type { Json, JsonMap } from '../json/json';
import { CatalogFormatError, mapIn, neededMaps, textForm, textIn, textFormIn } from './members';

export interface AppMenu {
  tabs: readonly MenuTab[];
}

export interface MenuTab {
  key: string;
  /** The home screen that the tab opens. */
  screen: string;
  icon: string;
  label: string;
  title?: string;
  /**
   * Condition words that must all hold; an empty list sets no condition.
   */
  when: readonly string[];
  isHidden: boolean;
  /**
   * Parsed like any other section, and its key and item names must not recur in the tab's
   * sections.
   */
  header?: MenuSection;
  sections: readonly MenuSection[];
}

export interface MenuSection {
  key: string;
  caption?: string;
  description?: string;
  icon?: string;
  /**
   * True unless the document says false, in which case the caption may be missing.
   */
  isCollapsed: boolean;
  banner?: string;
  when: readonly string[];
  isHidden: boolean;
  items: readonly MenuItem[];
}

/**
 * Items with these controls must have a path or a local key; those in plainControls must have
 * neither. A new control therefore has to go into the list whose rule it follows, and MenuControl
 * picks it up from there.
 */
const valueControls = ['input-text', 'select', 'input-toggle', 'scheme', 'accent', 'badge', 'read-only'] as const;
const plainControls = ['action', 'info'] as const;
export type MenuControl = (typeof valueControls | typeof plainControls)[number];

export interface MenuItem {
  /**
   * Unique within the tab if present. Items without a name may repeat.
   */
  name?: string;
  control: MenuControl;
  caption: string;
  description?: string;
  group?: string;
  /** Path of the value in the account's settings. */
  path?: string;
  /** Key of a value that is stored on the phone instead. */
  local?: string;
  /** Absent when the item names no default; a default may be null. */
  defaultValue?: Json;
  /**
   * Has at least one element for "select" and "scheme"; may be empty for other controls.
   */
  options: readonly MenuOption[];
  connected?: string;
  disconnected?: string;
  icon?: string;
  iconLight?: string;
  style?: 'link' | 'danger';
  hasChevron: boolean;
  action?: string;
  target?: string;
  trailing?: MenuTrailing;
  when: readonly string[];
  isHidden: boolean;
}

export interface MenuOption {
  /**
   * The value that the option stands for. It may be of any JSON type but is not null, so 0, false
   * and an empty text are valid keys.
   */
  key: Json;
  label: string;
}

export interface MenuTrailing {
  icon: string;
  action: string;
  target?: string;
}

/** Whether all condition words hold; a leading "!" negates a word. */
export function menuConditionsHold(words: readonly string[], holds: (word: string) => boolean): boolean {
  // Only the first "!" is taken off, so "!demo" asks for "demo" and inverts the answer. An empty
  // list gives true.
  return words.every((word) => (word.startsWith('!') ? !holds(word.slice(1)) : holds(word)));
}

export function parseMenu(source: JsonMap): AppMenu {
  const tabs = neededMaps(source.tabs, 'menu.tabs').map(parseTab);
  if (!tabs.length) throw new CatalogFormatError('Menu without tabs');
  refuseRepeats(tabs, 'menu tab', (tab) => tab.key);
  return { tabs };
}

function parseTab(source: JsonMap): MenuTab {
  // Read before the rest because the messages about the tab's other members contain it.
  const key = neededText(source, 'key', 'menu tab');
  const where = `menu tab ${key}`;
  // Null counts as no header; a value that is not a map throws.
  const headerSource = mapIn(source, 'header');
  const header = headerSource && parseSection(headerSource, where);
  // A tab may lack sections or have null there, but a value of another type, such as a map, is
  // refused.
  const sections = neededMaps(source.sections ?? [], `${where}.sections`).map((section) =>
    parseSection(section, where),
  );
  // The header joins the sections here so that the two checks for repeats span the whole tab.
  const all = header ? [header, ...sections] : sections;
  refuseRepeats(all, `${where} section`, (section) => section.key);
  const items = all.flatMap((section) => section.items);
  refuseRepeats(items, `${where} item name`, (item) => item.name);
  return {
    key,
    screen: neededText(source, 'screen', where),
    icon: neededText(source, 'icon', where),
    label: neededText(source, 'label', where),
    title: textIn(source, 'title'),
    when: parseWhen(source, where),
    isHidden: source.hidden === true,
    header,
    sections,
  };
}

function parseSection(source: JsonMap, tab: string): MenuSection {
  const key = neededText(source, 'key', `${tab} section`);
  const where = `${tab}/${key}`;
  const isCollapsed = flag(source, 'collapsed', true);
  const caption = textIn(source, 'caption');
  // An empty caption is refused like a missing one. A collapsed section would have nothing to show
  // for itself.
  if (isCollapsed && !caption) throw new CatalogFormatError(`Collapsed section without caption: ${where}`);
  // Unlike a tab's sections, the items have no fallback: a missing list throws here and an empty
  // one just below.
  const items = neededMaps(source.items, `${where}.items`).map((item) => parseItem(item, where));
  if (!items.length) throw new CatalogFormatError(`Empty section: ${where}`);
  return {
    key,
    caption,
    description: textIn(source, 'description'),
    icon: textIn(source, 'icon'),
    isCollapsed,
    banner: textIn(source, 'banner'),
    when: parseWhen(source, where),
    isHidden: source.hidden === true,
    items,
  };
}

function parseItem(source: JsonMap, section: string): MenuItem {
  const name = textIn(source, 'name');
  const caption = neededText(source, 'caption', `${section} item`);
  // Messages identify the item by its name or, without one, by its caption, as in "menu tab
  // settings/general/Language".
  const where = `${section}/${name ?? caption}`;
  // Searching the known controls instead of testing the source value gives the result the type
  // MenuControl without a cast.
  const control = [...valueControls, ...plainControls].find((known) => known === source.control);
  if (!control) throw new CatalogFormatError(`Unknown control ${textForm(source.control)}: ${where}`);
  const path = textIn(source, 'path');
  const local = textIn(source, 'local');
  // Either place is enough, and an item may name both.
  const hasValue = path !== undefined || local !== undefined;
  const storesValue = !plainControls.some((plain) => plain === control);
  if (storesValue && !hasValue) throw new CatalogFormatError(`Item without path or local storage: ${where}`);
  if (!storesValue && hasValue) throw new CatalogFormatError(`Action/info item with a stored value: ${where}`);
  // Refuses empty steps: "a..b" splits into "a", "" and "b". An empty path and a dot at either end
  // fail in the same way.
  if (path?.split('.').includes('')) throw new CatalogFormatError(`Invalid path: ${where}`);
  const options = neededMaps(source.options ?? [], `${where}.options`).map((option) => parseOption(option, where));
  if ((control === 'select' || control === 'scheme') && !options.length)
    throw new CatalogFormatError(`Choice without options: ${where}`);
  const style = textIn(source, 'style');
  if (style !== undefined && style !== 'link' && style !== 'danger')
    throw new CatalogFormatError(`Unknown style ${style}: ${where}`);
  const trailing = mapIn(source, 'trailing');
  // The member defaultValue is created only if the source has "default", even if that is null;
  // spreading false adds nothing. Readers can thus tell a null default from none.
  return {
    name,
    control,
    caption,
    description: textIn(source, 'description'),
    group: textIn(source, 'group'),
    path,
    local,
    ...('default' in source && { defaultValue: source.default }),
    options,
    connected: textIn(source, 'connected'),
    disconnected: textIn(source, 'disconnected'),
    icon: textIn(source, 'icon'),
    iconLight: textIn(source, 'iconLight'),
    style,
    hasChevron: flag(source, 'chevron', true),
    action: textIn(source, 'action'),
    target: textFormIn(source, 'target'),
    trailing: trailing && parseTrailing(trailing, `${where} trailing`),
    when: parseWhen(source, where),
    isHidden: source.hidden === true,
  };
}

function parseOption(source: JsonMap, item: string): MenuOption {
  const label = neededText(source, 'label', `${item} option`);
  // Compares with null loosely to catch both an absent and a null key while letting 0, false and
  // "" through.
  if (source.key == null) throw new CatalogFormatError(`Menu option without key: ${item}`);
  return { key: source.key, label };
}

const parseTrailing = (source: JsonMap, where: string): MenuTrailing => ({
  icon: neededText(source, 'icon', where),
  action: neededText(source, 'action', where),
  target: textFormIn(source, 'target'),
});

function parseWhen(source: JsonMap, where: string): string[] {
  const words = source.when ?? [];
  // A single text is refused too, since it is not a list. This check is what justifies the cast
  // below.
  if (!Array.isArray(words) || !words.every((word) => typeof word === 'string' && word !== ''))
    throw new CatalogFormatError(`Invalid when: ${where}`);
  return words as string[];
}

/**
 * Throws at the second occurrence of a value. Items for which valueOf gives undefined are skipped,
 * so they never clash with each other.
 */
function refuseRepeats<T>(items: readonly T[], what: string, valueOf: (item: T) => string | undefined): void {
  const seen = new Set<string>();
  for (const item of items) {
    const value = valueOf(item);
    if (value === undefined) continue;
    if (seen.has(value)) throw new CatalogFormatError(`Duplicate ${what}: ${value}`);
    seen.add(value);
  }
}

/**
 * Treats a value of another type and an empty text as missing, so the number 5 as a tab's key
 * gives "Missing key: menu tab".
 */
function neededText(source: JsonMap, name: string, where: string): string {
  const value = source[name];
  if (typeof value !== 'string' || !value) throw new CatalogFormatError(`Missing ${name}: ${where}`);
  return value;
}

/**
 * A value that is not a boolean, such as the text "false", counts as absent and gives the
 * fallback. The "hidden" members don't use this: just a literal true hides.
 */
const flag = (source: JsonMap, name: string, absent: boolean) =>
  typeof source[name] === 'boolean' ? source[name] : absent;
