import { observable, runInAction } from 'mobx';
import { Profiler, type ReactNode } from 'react';
import { beforeEach, expect, it } from 'vitest';
import texts from '../../../assets/translations/source/ui.rows.json';
import type { App } from '../../core/app';
import type { Bound } from '../../core/bound';
import { Notices } from '../../core/notices';
import { setTexts } from '../../core/texts/translate';
import { AppContext } from '../appContext';
import { localBound } from '../fields/localBound';
import { draw, press, step } from '../navigation/testStage';
import { Theme } from '../theme/theme';
import { ConnectionScope } from './ConnectionScope';
import { RangeRow } from './RangeRow';
import { Row } from './Row';
import { Section } from './Section';
import { SwitchRow } from './SwitchRow';

let notices: Notices;

beforeEach(() => {
  setTexts('ru', Object.fromEntries(Object.entries(texts).map(([key, { ru }]) => [key, ru])));
  notices = new Notices();
});

const show = (view: ReactNode) => draw(<AppContext value={{ notices } as App}>{view}</AppContext>);
const flag = (more?: Partial<Bound<boolean>>) => Object.assign(localBound(false), more);

it.each([
  [false, 'Система этого объекта не на связи с ЛК'],
  [true, 'Эта система ушла со связи с ЛК.'],
])('a row that needs the system changes nothing while it is offline (own page: %s)', async (isOwnSystem, title) => {
  const heating = flag();
  let presses = 0;
  await show(
    <ConnectionScope isOnline={false} isOwnSystem={isOwnSystem}>
      <SwitchRow title="Heating" bound={heating} needsConnection id="switch" />
      <Row title="Sensor" onPress={() => presses++} needsConnection id="row" />
      <Row title="Journal" onPress={() => presses++} id="free" />
    </ConnectionScope>,
  );
  for (const id of ['switch', 'row']) {
    await press(id);
    expect(notices.current).toMatchObject({ title, tone: 'error' });
    await step(() => notices.hide());
  }
  expect(heating.value).toBe(false);
  expect(presses).toBe(0);
  await press('free');
  expect(presses).toBe(1);
  expect(notices.current).toBeUndefined();
});

it('a disabled row says why, and a row outside a connection scope works', async () => {
  const lockedSwitch = flag({ isEnabled: false, whyNot: 'Set by the programme' });
  const freeSwitch = flag();
  await show(
    <Section>
      <SwitchRow title="Frost" bound={lockedSwitch} id="held" />
      <SwitchRow title="Heating" bound={freeSwitch} needsConnection id="free" />
    </Section>,
  );
  await press('held');
  expect(lockedSwitch.value).toBe(false);
  expect(notices.current?.title).toBe('Set by the programme');
  // Red is for a lost connection.
  expect(document.querySelector('[data-locked="true"]')).toBeNull();
  await press('free');
  expect(freeSwitch.value).toBe(true);
});

it('a row kept busy by another change shows no result of its own', async () => {
  const rotation = observable.object<Bound<boolean>>(flag({ isBusy: true }), {}, { deep: false });
  await show(<SwitchRow title="Rotation" bound={rotation} />);
  const outline = () => document.querySelector<HTMLElement>('[data-outline]')?.dataset.outline;
  expect(outline()).toBe('busy');
  await step(() => runInAction(() => Object.assign(rotation, { isBusy: false })));
  expect(outline()).toBeUndefined();
});

it('redraws only the row of a changed switch, and none for another accent', async () => {
  const drawn: string[] = [];
  const bounds = Array.from({ length: 50 }, () => flag());
  await show(
    <Section>
      {bounds.map((bound, at) => (
        <Profiler key={at} id={String(at)} onRender={(id) => drawn.push(id)}>
          <SwitchRow title={`Row ${at}`} bound={bound} />
        </Profiler>
      ))}
    </Section>,
  );
  drawn.length = 0;
  await step(() => bounds[7]!.set(true));
  expect(drawn).toEqual(['7']);
  await step(() =>
    new Theme().apply({ accent: 'teal', brightness: 'dark', cabinet: 'new', phoneScale: 1, textScale: 1 }),
  );
  expect(document.documentElement.style.getPropertyValue('--accent')).toBe('#00E8D1');
  expect(drawn).toEqual(['7']);
});

it('a row shows a spinner while its work runs, and starts it only once', async () => {
  const ends: (() => void)[] = [];
  await show(<Row title="Chat" onPress={() => new Promise<void>((end) => ends.push(end))} id="row" />);
  const spinners = () => document.querySelectorAll('[class*=spinner]').length;
  await press('row');
  await press('row');
  expect([ends.length, spinners()]).toEqual([1, 1]);
  await step(() => ends[0]!());
  expect(spinners()).toBe(0);
  await press('row');
  expect(ends.length).toBe(2);
});

it.each([
  [18, 24.5, ['18°', '18%', '75.5%', '24.5°']],
  [-20, 120, ['0°', '0%', '0%', '100°']],
  [30, 20, ['30°', '30%', '70%', '30°']],
  [undefined, 30, ['--', '', '', '30°']],
])('places the limits %s and %s on a scale from 0 to 100: %s', async (low, high, parts) => {
  await show(<RangeRow low={low} high={high} min={0} max={100} id="range" />);
  const [lowText, bar, highText] = document.querySelector('i')!.parentElement!.children;
  const { left = '', right = '' } = (bar!.firstElementChild as HTMLElement | null)?.style ?? {};
  expect([lowText!.textContent, left, right, highText!.textContent]).toEqual(parts);
});

it('screen readers hear what is below the title of a row with its button', async () => {
  await show(<Row title="When to heat" below="On request" onPress={() => {}} id="row" />);
  const button = document.querySelector('[data-testid="row"]')!;
  expect(document.getElementById(button.getAttribute('aria-describedby')!)?.textContent).toBe('On request');
});
