import { expect, test, vi } from 'vitest';
import { Notices } from '../../core/notices';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { contactAction } from './contacts';

const site = 'http://static.home.localhost:4180/pages/site';

test.each([
  ['call', '+78000000001', 'tel:+78000000001'],
  ['external-url', 'https://{site}/contacts', `${site}/contacts`],
  ['url', 'mailto:info@{site}', 'mailto:info@static.home.localhost:4180'],
  ['url', 'javascript:alert(1)', undefined],
  ['url', 'tg://resolve?domain=x', undefined],
  ['url', undefined, undefined],
  ['dance', 'https://{site}', undefined],
])('%s %s opens %s', async (action, target, link) => {
  const openOutside = vi.fn(async () => true);
  const app = { platform: memoryPlatform({ openOutside }), notices: new Notices() };
  await contactAction(app, action, target)?.();
  expect(openOutside.mock.calls).toEqual(link ? [[link]] : []);
});
