import type { ComponentType } from 'react';
import { type AppMenu, type MenuTab, menuConditionsHold } from '../../core/catalog/menu';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import type { Tab } from '../../ui/frames/TabFrame';
import { fixedScreens, screens, type TabPageProps } from './screens';

export interface HomeTab extends Tab {
  Page: ComponentType<TabPageProps>;
  /** Whether the tab bar has a button for this tab. */
  isShown: boolean;
  menu?: MenuTab;
}

/** News that the tab bar shows besides the tabs. */
export interface HomeNews {
  attentionCount: number;
  /** Whether "More" has something new. */
  hasMoreNews: boolean;
  openAttention(): void;
}

/** Screens that open over the menu that leads to them. All others are selected as tabs. */
const pagesOverMenu = ['cameras', 'monitoring', 'graphs', 'analytics', 'journals'];

export const opensOverMenu = ({ menu }: HomeTab): boolean => pagesOverMenu.includes(menu?.screen ?? '');

const shortenedTabs = [
  'main',
  'devices',
  'programms',
  'projects',
  'cameras',
  'monitoring',
  'analytics',
  'graphs',
  'journals',
  'templates',
  'attention',
  'more',
  'admin',
];

function shortLabel(key: string): string | undefined {
  return shortenedTabs.includes(key) ? translate(`${key[0]!.toUpperCase()}${key.slice(1)} short`) : undefined;
}

/**
 * The tabs of the catalog's menu whose conditions hold. A "hide-" condition only removes the button: the tab can still
 * be opened by its address.
 */
export function catalogTabs(menu: AppMenu, holds: (word: string) => boolean, news?: HomeNews): HomeTab[] {
  const attentionCount = news?.attentionCount ?? 0;
  const isMet = (word: string) => (word === 'has-attention' ? attentionCount > 0 : holds(word));
  // As if the user had hidden no tab.
  const isMetUnhidden = (word: string) => !word.startsWith('hide-') && isMet(word);
  return menu.tabs
    .filter((tab) => !tab.isHidden && Object.hasOwn(screens, tab.screen) && menuConditionsHold(tab.when, isMetUnhidden))
    .map((tab) => {
      const isAttention = tab.screen === 'attention';
      return {
        key: tab.key,
        label: catalogText(tab.label),
        shortLabel: shortLabel(tab.key),
        icon: tab.icon,
        Page: screens[tab.screen]!,
        isShown: menuConditionsHold(tab.when, isMet),
        attention: isAttention ? attentionCount : 0,
        hasNews: tab.screen === 'settings' && tab.key === 'more' && Boolean(news?.hasMoreNews),
        open: isAttention ? news?.openAttention : undefined,
        menu: tab,
      };
    });
}

/** The old cabinet's tabs. */
export function fixedTabs(isAdmin: boolean): HomeTab[] {
  const tab = (key: string, label: string, icon: string, isShown = true): HomeTab => ({
    key,
    label,
    shortLabel: shortLabel(key),
    icon,
    Page: fixedScreens[key]!,
    isShown,
  });
  return [
    tab('main', translate('Main'), 'assets/icons/main.svg'),
    tab('devices', translate('Devices'), 'assets/icons/devices.svg'),
    tab('programms', translate('Programms'), 'assets/icons/program.svg'),
    tab('cameras', translate('Cameras'), 'assets/icons/camera.svg'),
    tab('more', translate('More'), 'assets/icons/more.svg'),
    tab('admin', 'Admin', 'assets/qelvo_logoIcon.svg', isAdmin),
  ];
}
