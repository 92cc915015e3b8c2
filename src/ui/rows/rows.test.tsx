import { makeAutoObservable, runInAction } from 'mobx';
import { act, Profiler, type ReactNode } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, it } from 'vitest';
import texts from '../../../assets/translations/source/ui.rows.json';
import type { App } from '../../core/app';
import { bind, type Bound } from '../../core/bound';
import { Notices } from '../../core/notices';
import { setTexts } from '../../core/texts/translate';
import { AppContext } from '../appContext';
import { Theme } from '../theme/theme';
import { ConnectionScope } from './ConnectionScope';
import { Row } from './Row';
import { Section } from './Section';
import { SwitchRow } from './SwitchRow';

let root: Root;
let notices: Notices;

beforeEach(() => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  setTexts('ru', Object.fromEntries(Object.entries(texts).map(([key, { ru }]) => [key, ru])));
  notices = new Notices();
  root = createRoot(document.body.appendChild(document.createElement('div')));
});

afterEach(() => {
  act(() => root.unmount());
  document.body.replaceChildren();
});

function show(view: ReactNode) {
  act(() => root.render(<AppContext value={{ notices } as App}>{view}</AppContext>));
}

function press(id: string) {
  const element = document.querySelector<HTMLElement>(`[data-testid="${id}"]`)!;
  act(() => (element.querySelector('input') ?? element).click());
}

function flag(more?: Partial<Bound<boolean>>): Bound<boolean> {
  const state = makeAutoObservable({ isOn: false });
  const bound = bind<boolean>(
    () => state.isOn,
    (isOn) =>
      runInAction(() => {
        state.isOn = isOn;
      }),
  );
  return Object.defineProperties(bound, Object.getOwnPropertyDescriptors(more ?? {}));
}

it.each([
  [false, 'Система этого объекта не на связи с ЛК'],
  [true, 'Эта система ушла со связи с ЛК.'],
])('a row that needs the system changes nothing while it is offline (own page: %s)', (isOwnSystem, title) => {
  const heating = flag();
  let presses = 0;
  show(
    <ConnectionScope isOnline={false} isOwnSystem={isOwnSystem}>
      <SwitchRow title="Heating" bound={heating} needsConnection id="switch" />
      <Row title="Sensor" onPress={() => presses++} needsConnection id="row" />
      <Row title="Journal" onPress={() => presses++} id="free" />
    </ConnectionScope>,
  );
  for (const id of ['switch', 'row']) {
    press(id);
    expect(notices.current).toMatchObject({ title, tone: 'error' });
    act(() => notices.hide());
  }
  expect(heating.value).toBe(false);
  expect(presses).toBe(0);
  press('free');
  expect(presses).toBe(1);
  expect(notices.current).toBeUndefined();
});

it('a row that is held says why, and a row without a system above it works', () => {
  const held = flag({ isEnabled: false, whyNot: 'Set by the programme' });
  const free = flag();
  show(
    <Section>
      <SwitchRow title="Frost" bound={held} id="held" />
      <SwitchRow title="Heating" bound={free} needsConnection id="free" />
    </Section>,
  );
  press('held');
  expect(held.value).toBe(false);
  expect(notices.current?.title).toBe('Set by the programme');
  press('free');
  expect(free.value).toBe(true);
});

it('draws one row for one switch, and none for another accent', () => {
  const drawn: string[] = [];
  const bounds = Array.from({ length: 50 }, () => flag());
  show(
    <Section>
      {bounds.map((bound, at) => (
        <Profiler key={at} id={String(at)} onRender={(id) => drawn.push(id)}>
          <SwitchRow title={`Row ${at}`} bound={bound} />
        </Profiler>
      ))}
    </Section>,
  );
  drawn.length = 0;
  act(() => bounds[7]!.set(true));
  expect(drawn).toEqual(['7']);
  act(() => new Theme().apply({ accent: 'teal', brightness: 'dark', cabinet: 'new', phoneScale: 1, textScale: 1 }));
  expect(document.documentElement.style.getPropertyValue('--accent')).toBe('#00E8D1');
  expect(drawn).toEqual(['7']);
});
