import { action, observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import catalogFile from '../../../assets/schema/catalog.json?raw';
import type { MenuTab } from '../../core/catalog/menu';
import { parseCatalog } from '../../core/catalog/parseCatalog';
import { menuCondition } from '../../core/menuCondition';
import { readSettings } from '../../core/settings/appSettings';
import { draw, press, step, texts } from '../../ui/navigation/testStage';
import { catalogTabs, fixedTabs, type HomeTab } from './homeTabs';
import { screens } from './screens';
import { Tabs } from './Tabs';

vi.stubGlobal(
  'ResizeObserver',
  class {
    observe() {}
    disconnect() {}
  },
);

const menuTab = (key: string, ...when: string[]): MenuTab => ({
  key,
  when,
  screen: key === 'attention' ? key : 'stub',
  label: key,
  icon: '',
  isHidden: false,
  sections: [],
});

const freshApp = {
  settings: { current: readSettings({}).settings },
  session: { isDemo: false, account: { email: 'a@b.c' } },
  admin: { isSignedIn: false },
  update: { isAvailable: true },
};

test('tabs are listed and shown by their conditions', () => {
  const menu = {
    tabs: [
      menuTab('main'),
      menuTab('cameras', '!hide-cameras'),
      menuTab('graphs', '!hide-graphs'),
      menuTab('never', 'hide-cameras'),
      menuTab('debug', 'debug'),
      menuTab('account', 'logged-in', '!demo'),
      menuTab('strange', 'constructor'),
      menuTab('news', 'update-available'),
      menuTab('attention', 'has-attention'),
    ],
  };
  const list = (attentionCount: number) =>
    catalogTabs(menu, (word) => menuCondition(freshApp, word), {
      attentionCount,
      hasMoreNews: false,
      openAttention() {},
    }).map((tab) => `${tab.key}${tab.isShown ? '' : ' hidden'}`);
  expect(list(0)).toEqual(['main', 'cameras hidden', 'graphs', 'account', 'news']);
  expect(list(3)).toEqual(['main', 'cameras hidden', 'graphs', 'account', 'news', 'attention']);
});

test('"More" has a dot while there is news, and no other tab has', () => {
  const menu = { tabs: [menuTab('main'), { ...menuTab('more'), screen: 'settings' }] };
  const dots = (hasMoreNews: boolean) =>
    catalogTabs(menu, () => true, { attentionCount: 3, hasMoreNews, openAttention() {} }).map(({ hasNews }) => hasNews);
  expect([dots(false), dots(true)]).toEqual([
    [false, false],
    [false, true],
  ]);
});

test('each tab of either cabinet has its page', () => {
  const named = parseCatalog(catalogFile).menu.tabs.map(({ screen }) => screen);
  expect(named.filter((screen) => !Object.hasOwn(screens, screen))).toEqual([]);
  expect(fixedTabs(true).filter(({ Page }) => !Page)).toEqual([]);
});

test('a tab is mounted when first selected, rests when left, and stays selected when others come and go', async () => {
  const heard: string[] = [];
  const Page = ({ label }: { label: string }) => {
    const [number] = useState(() => heard.push(`${label} mounted`));
    return <p>{`${label} ${number}`}</p>;
  };
  const tab = (key: string): HomeTab => {
    const looks = { label: key, icon: '', isShown: true };
    return { ...looks, key, Page, open: key === 'attention' ? () => heard.push('picker') : undefined };
  };
  const home = observable({ tabs: ['main', 'more'], selected: 'more' });
  const select = action((key: string) => (home.selected = key));
  const Home = observer(function Home() {
    return <Tabs tabs={home.tabs.map(tab)} selectedKey={home.selected} onSelect={select} />;
  });
  await draw(<Home />);
  expect(texts('p')).toEqual(['more 1']);

  await step(action(() => (home.tabs = ['attention', 'main', 'more'])));
  await press('tabs.attention');
  expect(texts('p')).toEqual(['more 1']);
  await step(action(() => (home.tabs = ['main', 'more'])));
  expect(texts('p')).toEqual(['more 1']);

  await press('tabs.main');
  await press('tabs.more');
  expect(texts('p')).toEqual(['more 1']);
  expect(heard).toEqual(['more mounted', 'picker', 'main mounted']);

  await step(action(() => (home.tabs = ['main'])));
  expect(texts('p')).toEqual(['main 3']);
});
