import { expect, test } from 'vitest';
import { openTestObject } from '../../core/catalog/binding/testObject';
import { setCatalogTexts } from '../../core/texts/catalogTexts';
import { setTexts } from '../../core/texts/translate';
import { drawNavigator, step, texts } from '../../ui/navigation/testStage';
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
