import { menuText } from '../../controls/settingsForm/menuSections';
import { menuConditionsHold } from '../../core/catalog/menu';
import { typeTitle } from '../../core/catalog/typeFacts';
import { menuCondition } from '../../core/menuCondition';
import { typeCode } from '../../core/model/typeCode';
import { catalogText } from '../../core/texts/catalogTexts';
import { compileSearch, matchText } from '../../core/texts/searchText';
import { translate } from '../../core/texts/translate';
import { lazy } from '../../ui/navigation/lazy';
import type { Services } from '../../ui/services';
import type { SearchableSection } from '../more/searchableSections';

const SettingsPage = lazy(() => import('../more/SettingsPage'));

/** A page or a kind of objects that can be found. */
export interface AppEntry {
  key: string;
  title: string;
  subtitle?: string;
  /** Further words by which it can be found. */
  keywords?: string;
  open: () => void;
}

const tabWords: Readonly<Record<string, string>> = {
  main: 'главная рабочий стол dashboard home',
  journals: 'история события лог history events log',
  graphs: 'график chart',
  monitoring: 'таблица table',
  more: 'профиль настройки аккаунт пароль почта settings account password',
};
const screensWithoutPage = ['attention', 'stub'];

/** The tabs of the home, including those that the user has hidden, and the entries of "More". */
export function pageEntries({ app, navigator }: Services, sections: readonly SearchableSection[]): AppEntry[] {
  const isMet = (word: string) => !word.startsWith('hide-') && menuCondition(app, word);
  const tabs = app.catalogs.current.menu.tabs.filter(
    ({ isHidden, screen, when }) =>
      !isHidden && !screensWithoutPage.includes(screen) && menuConditionsHold(when, isMet),
  );
  const settings = translate('Settings');
  return [
    ...tabs.map(({ key, label, title = label }) => ({
      key: `tab.${key}`,
      title: menuText(title),
      keywords: tabWords[key],
      open: () => void navigator.leaveFor(`/${key}`),
    })),
    ...sections.flatMap(({ key, title, items }) => {
      const open = () => void navigator.push(SettingsPage, { section: key }, { title });
      return [
        { key: `settings.${key}`, title, subtitle: settings, open },
        ...items.map((item) => ({
          key: `settings.${key}.${item.key}`,
          title: item.title,
          subtitle: `${settings} › ${title}`,
          open,
        })),
      ];
    }),
  ];
}

/** The families and types that the account has objects of. Each one opens a list of its objects. */
export function kindEntries(
  { app }: Services,
  presentTypes: readonly number[],
  open: (type: number, title: string) => void,
): AppEntry[] {
  const catalog = app.catalogs.current;
  const families = new Set(presentTypes.map((type) => typeCode(type).family));
  return [
    ...[...catalog.families]
      .filter(([code]) => families.has(code))
      .map(([code, { singular, plural }]) => ({
        key: `category.${code}`,
        title: catalogText(singular),
        subtitle: translate('accountSearch.categories'),
        open: () => open(code, catalogText(plural)),
      })),
    ...[...catalog.types.keys()].flatMap((code) => {
      const title = presentTypes.includes(code) && catalog.view(code, typeTitle);
      if (!title) return [];
      return [
        { key: `type.${code}`, title, subtitle: translate('accountSearch.types'), open: () => open(code, title) },
      ];
    }),
  ];
}

export function findEntries(entries: readonly AppEntry[], text: string): AppEntry[] {
  const query = compileSearch(text);
  return entries.filter(({ title, keywords = '' }) => matchText(query, `${title} ${keywords}`).isFull);
}
