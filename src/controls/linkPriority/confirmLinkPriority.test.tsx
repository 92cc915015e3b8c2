import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { openTestObject, withSettings } from '../../core/catalog/binding/testObject';
import { controlsOf } from '../../core/catalog/binding/values';
import type { SelectControl } from '../../core/catalog/controls';
import type { JsonMap } from '../../core/json/json';
import { setCatalogTexts } from '../../core/texts/catalogTexts';
import { setTexts } from '../../core/texts/translate';
import { drawNavigator, step, texts } from '../../ui/navigation/testStage';
import SelectSetting from '../kinds/SelectSetting';
import { confirmLinkPriority } from './confirmLinkPriority';

setTexts('ru', {});

const channelTexts = { Lost: 'lost', Risk: 'only {channel} left', Down: '{channel} is down' };

test.each<{ to: string; gsm: number; wifi: number | null; warnings: string[] }>([
  { to: '0', gsm: 0, wifi: 0, warnings: ['lost'] },
  { to: '1', gsm: 0, wifi: 3, warnings: ['only GSM left'] },
  { to: '1', gsm: 7, wifi: 3, warnings: ['only GSM left'] },
  { to: '1', gsm: 3, wifi: 0, warnings: ['lost', 'GSM is down: controllers.object.gsmState3'] },
  { to: '2', gsm: 3, wifi: 0, warnings: ['only Wi-Fi left'] },
  { to: '2', gsm: 3, wifi: null, warnings: ['only Wi-Fi left'] },
  { to: '2', gsm: 0, wifi: 7, warnings: ['lost', 'Wi-Fi is down: controllers.object.wifiState7'] },
  { to: '5', gsm: 3, wifi: 3, warnings: [] },
])('a change of the link warns if it can cut off the controller: %j', async ({ to, gsm, wifi, warnings }) => {
  const { object } = openTestObject({}, { network: { gsm: { state: gsm }, wifi: { state: wifi } } });
  setCatalogTexts(new Map(Object.entries(channelTexts).map(([key, ru]) => [`app.linkPriority${key}`, { ru }])));
  const navigator = await drawNavigator();
  const change = { from: '4', to, nameOf: (mode: string) => mode, pin: '' };
  await step(() => void confirmLinkPriority(navigator, object, change));
  const [names, _meaning, ...warned] = texts('p');
  expect([names, warned]).toEqual([`4 → ${to}`, warnings]);
  const apply = document.querySelector<HTMLButtonElement>('[data-testid="link.apply"]')!;
  expect(apply.disabled).toBe(warnings.length > 0);
});

test.each([false, true])(
  'only the last choice of a link is asked about, unless the user has opened another page: %j',
  async (hasMovedOn) => {
    const options = [5, 3, 4].map((value) => ({ value, label: `mode ${value}` }));
    const link = { id: 'link', kind: 'select', path: 'link', caption: 'many', options, confirm: 'link-priority' };
    const { object } = openTestObject(withSettings(link), { link: 5 });
    const control = controlsOf(object)[0] as SelectControl;
    const answers: ((settings: JsonMap) => void)[] = [];
    const request = () => new Promise<JsonMap>((resolve) => answers.push(resolve));
    const navigator = await drawNavigator();
    const setting = { object, control, title: '', isDisabled: false, request };
    await step(() => void navigator.push(SelectSetting, setting));
    const row = document.querySelector('button')!;
    for (const at of [1, 2]) {
      await step(() => row.click());
      await act(() => vi.dynamicImportSettled());
      await step(() => document.querySelectorAll<HTMLElement>('[role=option]')[at]!.click());
    }
    if (hasMovedOn) await step(() => void navigator.push(() => null, {}));
    for (const answer of answers) await step(() => answer({}));
    expect(texts('p').filter((text) => text?.includes('→'))).toEqual(hasMovedOn ? [] : ['mode 5 → mode 4']);
    if (hasMovedOn) return;
    await step(() => navigator.back());
    // A cancelled change must not look like a successful one.
    expect(document.querySelector('[data-outline]')).toBeNull();
  },
);
