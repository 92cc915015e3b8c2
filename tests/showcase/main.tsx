// Shows components of the kit by file and name: ?piece=rows or ?piece=rows.Switches&dark&accent=teal&phoneScale=1.2
// `npm run dev` serves it at /tests/showcase/
import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import { I18nProvider } from 'react-aria-components/I18nProvider';
import { createRoot } from 'react-dom/client';
import { Foreground } from '../../src/core/api/foreground';
import type { App } from '../../src/core/app';
import { Notices } from '../../src/core/notices';
import { loadTexts } from '../../src/core/texts/translate';
import { AppContext } from '../../src/ui/appContext';
import { locale } from '../../src/ui/dates/timeText';
import { AppNavigator, route } from '../../src/ui/navigation/navigator';
import { NavigatorView } from '../../src/ui/navigation/NavigatorView';
import { PageFrame } from '../../src/ui/navigation/PageFrame';
import { Theme } from '../../src/ui/theme/theme';

type Pieces = Record<string, ComponentType>;
/**
 * Vite turns this pattern into a map from path to a function that imports that file on demand, so
 * opening one piece doesn't run the others. The keys keep the form './pieces/rows.tsx', which the
 * lookup and the links below depend on.
 */
const files = import.meta.glob<Pieces>('./pieces/*.tsx');

const query = new URLSearchParams(location.search);
const theme = new Theme();
// Flags count by their presence, so `dark=0` is dark too. A scale that isn't given becomes 1.
theme.apply({
  brightness: query.has('dark') ? 'dark' : 'light',
  accent: query.get('accent') ?? undefined,
  partnerId: query.get('partner') ?? undefined,
  cabinet: query.get('cabinet') === 'old' ? 'old' : 'new',
  phoneScale: Number(query.get('phoneScale') ?? 1),
  textScale: Number(query.get('textScale') ?? 1),
});

// The top-level await holds back the import of the pieces and the first render until the texts are
// there.
await loadTexts(query.has('english') ? 'en' : 'ru', async (url) => (await fetch(url)).text());

const platform = { requestOrientation() {} };
const foreground = new Foreground({ isActive: true });
/**
 * The cast hides from the compiler that just these four fields exist. A piece that reads another
 * part of the app gets undefined, and has to supply it in a context of its own, as Surroundings
 * does in controls.tsx.
 */
const app = { access: { epoch: 0 }, notices: new Notices(), foreground, platform } as unknown as App;

/**
 * Puts the current notice on the page as plain text, since the pieces report to `app.notices`.
 */
const LastNotice = observer(function LastNotice() {
  const { current } = app.notices;
  return <output>{current && `${current.title} ${current.details ?? ''}`}</output>;
});

/**
 * 'rows.Switches' gives the file 'rows' and the name 'Switches'. Plain 'rows' leaves the name
 * undefined, which keeps all exports of the file. Without a piece the path matches no file, the
 * list stays empty and Showcase offers links instead.
 */
const [file, name] = (query.get('piece') ?? '').split('.');
const load = files[`./pieces/${file}.tsx`];
/**
 * Each export that passes the filter is rendered as a component, so a piece file must not export
 * helpers or constants.
 */
const pieces = load ? Object.entries(await load()).filter(([key]) => !name || key === name) : [];

function Showcase() {
  return (
    <PageFrame>
      {pieces.map(([key, Piece]) => (
        <div key={key} data-piece={key}>
          <Piece />
        </div>
      ))}
      {pieces.length === 0 &&
        Object.keys(files).map((path) => {
          const piece = path.slice('./pieces/'.length, -'.tsx'.length);
          return (
            <p key={path}>
              <a href={`?piece=${piece}`}>{piece}</a>
            </p>
          );
        })}
      <LastNotice />
    </PageFrame>
  );
}

const navigator = new AppNavigator();
// Enough of a host for the navigator to run: whatever the address, the route is Showcase, and
// `show` does nothing, so the query that chose the piece stays in the address bar.
navigator.connect({
  routes: () => route('showcase', Showcase, {}),
  redirect: (address) => address,
  session: () => 0,
  address: { show() {} },
  back: { listen: () => () => {} },
  exit() {},
});
// Any address would do here, because `routes` ignores it.
navigator.go('/main');

createRoot(document.getElementById('root')!).render(
  <I18nProvider locale={locale()}>
    <AppContext value={app}>
      <NavigatorView navigator={navigator} />
    </AppContext>
  </I18nProvider>,
);
