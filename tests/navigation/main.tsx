// A small app for testing the navigator, prompts and tabs in a browser.
import { createRoot } from 'react-dom/client';
import type { HomeTab } from '../../src/app/home/homeTabs';
import { Tabs } from '../../src/app/home/Tabs';
import { NoticeOverlay } from '../../src/app/notices/NoticeOverlay';
import { Notices } from '../../src/core/notices';
import { setTexts } from '../../src/core/texts/translate';
import { browserHistory } from '../../src/platform/browserHistory';
import { decide } from '../../src/ui/decide/decide';
import { showActions } from '../../src/ui/dialogs/showActions';
import { showAlert } from '../../src/ui/dialogs/showAlert';
import { BackButton } from '../../src/ui/navigation/BackButton';
import { lazy } from '../../src/ui/navigation/lazy';
import { AppNavigator, route } from '../../src/ui/navigation/navigator';
import { NavigatorView } from '../../src/ui/navigation/NavigatorView';
import { useBack, useNavigator } from '../../src/ui/navigation/page';
import { PageFrame } from '../../src/ui/navigation/PageFrame';
import { Theme } from '../../src/ui/theme/theme';

const query = new URLSearchParams(location.search);
new Theme().apply({
  brightness: query.has('dark') ? 'dark' : 'light',
  cabinet: 'new',
  phoneScale: 1,
  textScale: Number(query.get('textScale') ?? 1),
});
setTexts('en', { Back: 'Back', Cancel: 'Cancel', Error: 'Error' });

const notices = new Notices();
let isOnline = false;
const UnreachablePage = lazy<object>(async () => {
  if (!isOnline) throw new Error('No connection');
  return { default: ColourPage };
});

function Rows() {
  return Array.from({ length: 60 }, (_, index) => (
    <p key={index} style={{ padding: 14, background: 'var(--card)', borderBottom: '1px solid var(--line)' }}>
      Row {index + 1}
    </p>
  ));
}

function StartPage() {
  const navigator = useNavigator();
  const openers: Record<string, () => Promise<unknown>> = {
    Colour: () => navigator.push(ColourPage, { from: 'red' }, { title: 'Colour' }),
    Unreachable: () => navigator.push(UnreachablePage, {}),
    Sheet: () => navigator.sheet(ColourSheet, {}),
    Alert: () => showAlert(navigator, alert),
    Steps: () =>
      decide(navigator, async (ask) => {
        const size = await ask<string>({ title: 'Which size?', content: options('small', 'large') });
        const colour = await ask<string>({ title: 'Which colour?', subtitle: size, content: options('red', 'blue') });
        return `${size} ${colour}`;
      }),
  };
  useBack(async () => {
    const choice = await showActions(navigator, {
      title: 'Exit app?',
      actions: [{ id: 'close', label: 'Close' }],
      cancelLabel: 'Cancel',
    });
    document.title = `exit: ${choice}`;
  });
  return (
    <PageFrame bar={<input aria-label="Name" />}>
      <Rows />
      {Object.entries(openers).map(([name, open]) => (
        <button
          key={name}
          style={{ display: 'block', padding: 14 }}
          onClick={async () => (document.title = `${name}: ${await open()}`)}
        >
          {name}
        </button>
      ))}
      <button onClick={() => (isOnline = true)}>Go online</button>
      <button onClick={() => notices.show({ title: 'Not saved', details: 'Error 3004', tone: 'error' })}>Notice</button>
    </PageFrame>
  );
}

const alert = {
  title: 'Delete the system?',
  text: 'Its devices and programmes go with it.',
  actions: [
    { id: 'keep', label: 'Keep', isDefault: true },
    { id: 'delete', label: 'Delete', isDestructive: true },
  ],
};

const options =
  (...names: string[]) =>
  (step: { answer(value: string): void }) =>
    names.map((name) => (
      <button key={name} style={{ display: 'block', padding: 10 }} onClick={() => step.answer(name)}>
        {name}
      </button>
    ));

function ColourPage({ from, close }: { from?: string; close?: (colour?: string) => void }) {
  return (
    <PageFrame bar={<BackButton />}>
      <button onClick={() => close?.('blue')}>Blue instead of {from}</button>
      <Rows />
    </PageFrame>
  );
}

function ColourSheet({ close }: { close: (colour?: string) => void }) {
  return (
    <div style={{ padding: 20 }}>
      <input aria-label="Colour" />
      <button onClick={() => close('green')}>Green</button>
    </div>
  );
}

/** A home with the number of tabs from the address. */
function TabsPage({ tab }: { tab: string }) {
  const navigator = useNavigator();
  const icons = ['qci-widgets', 'qci-equipment', 'qci-programs', 'qci-projects', 'qci-cameras', 'qci-journals'];
  const labels = ['Home', 'Devices', 'Programs', 'Monitoring of all', 'Attention', 'More'];
  const tabs = Array.from({ length: Number(query.get('tabs')) }, (_, index): HomeTab => {
    const label = labels[index % 6]!;
    const attention = label === 'Attention' ? 12 : 0;
    const rest = { shortLabel: 'Short', Page: Rows, isShown: true, attention, hasNews: label === 'More' };
    return { key: `${index}`, label, icon: icons[index % 6]!, ...rest };
  });
  return <Tabs tabs={tabs} selectedKey={tab} onSelect={(key) => navigator.go(`/tabs/${key}`)} />;
}

const navigator = new AppNavigator();
const { address, back } = browserHistory();
navigator.connect({
  routes: (to) =>
    to.startsWith('/tabs/') ? route('tabs', TabsPage, { tab: to.slice(6) }) : route('start', StartPage, {}),
  redirect: (to) => to,
  session: () => 0,
  address,
  back,
  exit: () => undefined,
});
navigator.go(query.has('tabs') ? '/tabs/0' : '/main');

createRoot(document.getElementById('root')!).render(
  <>
    <NavigatorView navigator={navigator} />
    <NoticeOverlay notices={notices} foreground={{ isActive: true }} />
  </>,
);
