/*
 * Shows the settings of sample objects and the object picker, with canned answers in place of a
 * controller and a cloud. The query chooses the object type and section; openSample fills each
 * setting of that type with a value from valueFor and opens the object in a SampleHome. Sections
 * then renders the settings inside Surroundings, which supplies the contexts they read. Settings
 * shows them directly, Leaving puts them on a page that can be left, and Picker runs the picker in
 * a navigator of its own.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, StrictMode, useEffect, useState } from 'react';
import { ObjectSettings } from '../../../src/controls/ObjectSettings';
import { pickObject } from '../../../src/controls/picker/pickObject';
import { SettingRow } from '../../../src/controls/SettingRow';
import type { App } from '../../../src/core/app';
import { modeControlOf } from '../../../src/core/catalog/binding/modes';
import { currentCatalog } from '../../../src/core/catalog/catalog';
import type { Control } from '../../../src/core/catalog/controls';
import { settingsSections } from '../../../src/core/catalog/settings';
import type { Hub } from '../../../src/core/hub';
import type { Json, JsonMap } from '../../../src/core/json/json';
import { setJsonAtPath } from '../../../src/core/json/write';
import type { CloudObject } from '../../../src/core/objects/cloudObject';
import type { StreamListener } from '../../../src/core/realtime/eventStream';
import { AppContext, HubContext, useApp } from '../../../src/ui/appContext';
import { Button } from '../../../src/ui/basics/Button';
import { TitleBar } from '../../../src/ui/frames/TitleBar';
import { AppNavigator } from '../../../src/ui/navigation/navigator';
import { NavigatorView } from '../../../src/ui/navigation/NavigatorView';
import { useHolder, useNavigator } from '../../../src/ui/navigation/page';
import { PageFrame } from '../../../src/ui/navigation/PageFrame';
import { neighbours, SampleHome } from '../sampleHome';

/**
 * Read once when the module loads; another type or section needs a new page load.
 */
const query = new URLSearchParams(location.search);
const contact = { name: 'Анна', phone: '+79001234567', notifications: { voice: true, sms: true } };

/** A sample value for a setting. */
function valueFor(control: Control): Json | undefined {
  // The kind decides the shape of the value. A kind that isn't listed yields undefined, and
  // openSample then leaves that setting out.
  switch (control.kind) {
    case 'toggle':
      return true;
    case 'number':
      // The middle of the range: limits of 5 and 80 give 42.5, whatever step the control has.
      return (control.min + control.max) / 2;
    case 'select':
      // `&option=3` sets 3 in all selects of the object. Without it the last option is taken.
      return Number(query.get('option') ?? control.options.at(-1)?.value);
    case 'clock':
      return 1_760_000_000;
    case 'time':
    case 'datetime':
      return 3_000_000;
    case 'text':
      return control.path === 'customization.unit' ? 'бар' : '123';
    case 'contacts':
      // One complete contact, one empty and one with a number that is too short, to show the three
      // states side by side.
      return { 0: contact, 1: { name: '', phone: '' }, 2: { ...contact, name: 'Борис', phone: '+7900' } };
    case 'object':
      return control.path.startsWith('settings.temperature') ? 12 : 13;
    case 'objects':
      // Two ids, so that the list has more than one entry to resolve.
      return [12, 99];
    case 'otc':
      return [
        { outside: -40, setpoint: 75 },
        { outside: 0, setpoint: 45 },
        { outside: 18, setpoint: 28 },
      ];
    case 'schedule':
      // Blocks of 12 equal entries that run through 0, 1, 2 and 3: entries 0 to 11 are 0, 12 to 23
      // are 1, and 48 begins again at 0. That makes 14 blocks for 168 entries and 28 for 336.
      return Array.from({ length: control.slot === 'hour' ? 168 : 336 }, (_, at) => Math.floor(at / 12) % 4);
    case 'circuits':
      // One circuit on and one off, under the field that this control edits.
      return { 701: { [control.field]: true }, 703: { [control.field]: false } };
    default:
      return undefined;
  }
}

/**
 * A model's place in the arguments becomes its key, `code` and `func`: for 'Baxi' with 'Eco Four'
 * and 'Luna', 'Luna' gets 1.
 */
const brand = (code: number, name: string, ...models: string[]) => ({
  code,
  name,
  models: Object.fromEntries(models.map((model, at) => [at, { code: at, name: model, func: at }])),
});
const day = { name: 'День', price: 6.5, raraz: 25_200, end: 82_800 };
/**
 * Answers by request path. The same brand is spelt differently under the two protocols, and their
 * codes differ as well.
 */
const responses: Record<string, JsonMap> = {
  'references/boilers': {
    protocols: {
      1: {
        id: 1,
        name: 'OpenTherm',
        code: 20,
        brands: { 0: brand(0, 'all_brands', 'all_models'), 1: brand(1, 'Baxi', 'Eco Four', 'Luna') },
      },
      2: {
        id: 2,
        name: 'eBUS',
        code: 0x1024014,
        brands: { 1: brand(1, 'BAXI', 'luna'), 2: brand(2, 'Protherm', 'Гепард') },
      },
    },
    bindings: [{ protocol_id: 1, device_type: 0x1024013 }],
  },
  'users/settings': { pin_code: '1234' },
  'devices/tariffs_calculator': { cost: 1234.56, currency: 'RUB' },
};

/**
 * Waits 300 ms so that loading states can be seen, and never rejects. A path without an entry in
 * `responses` gets the two tariffs.
 */
const request = async (path: string): Promise<JsonMap> => {
  await new Promise((resolve) => setTimeout(resolve, 300));
  // Night starts where day ends, at 82,800, and ends where day starts, at 25,200, so its end is
  // smaller than its start.
  const night = { ...day, name: 'Ночь', price: 3, raraz: 82_800, end: 25_200 };
  return responses[path] ?? { name: 'Два тарифа', tariffs: [day, night] };
};

const networks = [
  { ssid: 'Дом', bars: 4 },
  { ssid: 'Очень длинное название сети', bars: 2 },
  { ssid: 'Гости', bars: 0 },
];

/** A controller that finds some networks, but can't join any. */
const wifi = {
  newCabinet: { version: 'v3', accountRequest: async () => ({ command_id: '1' }) },
  streams: {
    open: () => ({
      stop: () => undefined,
      follow: ({ event }: StreamListener) => {
        // The networks come once, after the listener has had time to show that it is searching.
        // The data is a JSON string, as the listener expects to parse it.
        setTimeout(() => event({ id: '', type: 'create', data: JSON.stringify({ list: networks }) }), 300);
        // Repeats the same state each second, so a listener that starts to care about it later
        // still hears it.
        setInterval(() => event({ id: '', type: 'state', data: '{"code":2}' }), 1000);
      },
    }),
  },
};

/** A list that has been loaded completely. */
const lists = {
  candidates: () => ({ items: neighbours(), isLoaded: true, refresh: async () => undefined, close: () => undefined }),
};

/**
 * Adds to the outer app what these settings read beyond it: a theme with the page's brightness and
 * a cabinet for commands. The hub has just the Wi-Fi parts and the lists, so a control that needs
 * more of it must have that added here.
 */
function Surroundings({ children }: { children: ReactNode }) {
  const app = useApp();
  const contextApp = { ...app, theme: { isDark: query.has('dark') }, newCabinet: wifi.newCabinet };
  return (
    <AppContext value={contextApp as unknown as App}>
      <HubContext value={{ ...wifi, lists } as unknown as Hub}>{children}</HubContext>
    </AppContext>
  );
}

/**
 * Number() also reads hexadecimal strings, so `type=0x100C001` works as it stands.
 */
const type = Number(query.get('type') ?? '0x1014001');
/**
 * A function, so the catalog is asked for when the sections are needed and not while this module
 * loads.
 */
const sections = () => currentCatalog().view(type, settingsSections);

/**
 * Collects one JSON map for the whole object before opening it, so the object starts with all its
 * values at once.
 */
function openSample(home: SampleHome): CloudObject {
  const values: JsonMap = {};
  for (const { control } of sections().flatMap((section) => section.groups.flat())) {
    const value = valueFor(control);
    // Controls without a path have no single place in the JSON and are skipped. A path such as
    // 'customization.unit' is split into keys and written into `values` in place.
    if (value !== undefined && 'path' in control) setJsonAtPath(values, control.path.split('.'), value);
  }
  return home.open(type, values);
}

const Sections = observer(function Sections({ object }: { object: CloudObject }) {
  // Without `section` the id is compared with itself, so all sections stay.
  const shown = sections().filter(({ id }) => (query.get('section') ?? id) === id);
  // Hides the imported picker within this component: it answers at once with the last related
  // object, so no page opens. The object must have at least one related object.
  const pickObject = async () => [object.relatedObjects.at(-1)!];
  // Not every type has modes, hence the check before the extra row, which also needs `&modes`.
  const modes = modeControlOf(object);
  return (
    <Surroundings>
      {shown.map((section) => (
        <ObjectSettings key={section.id} object={object} section={section} request={request} pickObject={pickObject} />
      ))}
      {modes && query.has('modes') && (
        <SettingRow object={object} entry={{ caption: 'Режим', control: modes, conditions: [], requires: [] }} />
      )}
    </Surroundings>
  );
});

/** All settings of a sample object: ?piece=controls.Settings&type=0x100C001&section=general */
export function Settings() {
  const { notices } = useApp();
  // Opened in the initializer, so that a new render doesn't replace the object and lose its edits.
  const [object] = useState(() => openSample(new SampleHome(notices)));
  return <Sections object={object} />;
}

/**
 * The page opens its own object in the given home and gives it back when the page goes. The button
 * applies a snapshot with a new unit, as if news had arrived while the settings are open.
 */
function SettingsPage({ home }: { home: SampleHome }) {
  // Opening and closing are paired in one holder, so leaving the page closes the same object that
  // it opened.
  const { object } = useHolder(() => {
    const object = openSample(home);
    return { object, close: () => home.close(object) };
  });
  // In development StrictMode runs effects twice, which brings out settings that don't survive
  // being cleaned up and set up again.
  return (
    <StrictMode>
      <PageFrame bar={<TitleBar title={object.name} />}>
        <Button label="Новости" onPress={() => object.applySnapshot({ settings: {}, customization: { unit: 'м' } })} />
        <Sections object={object} />
      </PageFrame>
    </StrictMode>
  );
}

/** The settings on a page of their own, and below the link the commands that were sent. */
export const Leaving = observer(function Leaving() {
  const { notices } = useApp();
  const navigator = useNavigator();
  // The home belongs to this piece and not to the page, so commands sent while the page closes
  // still appear in the list here.
  const [home] = useState(() => new SampleHome(notices));
  return (
    <>
      <Button label="Настройки" onPress={() => void navigator.push(SettingsPage, { home })} id="open" />
      {home.commands.commands.map(({ id, command, payload }) => (
        <p key={id} data-testid="sent">
          {JSON.stringify([command, payload])}
        </p>
      ))}
    </>
  );
});

/** The picker for one object, or for several with `&several`. */
export function Picker() {
  const { notices } = useApp();
  const [navigator] = useState(() => {
    // Created for what its constructor sets up; the instance isn't needed afterwards. It comes
    // before the navigator, and so before the picker opens.
    new SampleHome(notices);
    return new AppNavigator();
  });
  // `void` drops the promise, since React would take a returned value for a cleanup function. What
  // is picked isn't shown.
  useEffect(() => void pickObject(navigator, { isMultiple: query.has('several') }), [navigator]);
  return (
    <Surroundings>
      <div style={{ height: '100dvh' }}>
        <NavigatorView navigator={navigator} />
      </div>
    </Surroundings>
  );
}
