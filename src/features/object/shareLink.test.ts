import { beforeAll, expect, test } from 'vitest';
import type { App } from '../../core/app';
import { ServerMessages } from '../../core/auth/messages';
import { openTestObject } from '../../core/catalog/binding/testObject';
import { Notices } from '../../core/notices';
import { setTexts } from '../../core/texts/translate';
import { memoryPreferences } from '../../platform/preferences';
import { objectPath, shareLink } from './shareLink';

beforeAll(() => setTexts('en', {}));

async function share(platformShare: (link: string) => Promise<'copied' | void>) {
  const notices = new Notices();
  const messages = new ServerMessages(memoryPreferences());
  const app = { notices, messages, access: { address: 'https://my.home.test//' }, platform: { share: platformShare } };
  const { object } = openTestObject({ sensorsGraph: { path: 'settings.sensors' } }, { id: 57, type: 0x2003001 });
  await shareLink(app as unknown as App, objectPath(object, { id: 'graph', title: '' }));
  return notices.current?.title ?? messages.current?.message.text;
}

test('a link contains the cabinet, the object and its tab, and the user is told if it was copied or sharing failed', async () => {
  const links: string[] = [];
  expect(await share(async (link) => void links.push(link))).toBeUndefined();
  expect(links).toEqual(['https://my.home.test/program/57?tab=timeline']);
  expect(await share(async () => 'copied')).toBe('Link copied');
  expect(await share(() => Promise.reject(new Error('no sheet')))).toBe('Share failed');
});
