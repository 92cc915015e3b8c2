import { expect, test } from 'vitest';
import { openTestObject, withSettings } from '../../core/catalog/binding/testObject';
import { controlsOf } from '../../core/catalog/binding/values';
import type { ContactsControl } from '../../core/catalog/controls';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import ContactPage from './ContactPage';
import { ContactsDraft } from './contactsDraft';

test('the page of a contact closes when the contact is deleted elsewhere, unless it has unsaved changes', async () => {
  const config = withSettings({ id: 'c', kind: 'contacts', path: 'settings.users', channels: ['voice'] });
  const { object, foreground } = openTestObject(config, {
    settings: { users: { 0: { name: 'Ann', phone: '+79001234567' } } },
  });
  const draft = new ContactsDraft(object, controlsOf(object)[0] as ContactsControl, foreground);
  draft.open();
  const navigator = await drawNavigator({});
  await step(() => void navigator.push(ContactPage, { draft, slot: 0, shownChannels: [] }));
  draft.change(0, { name: 'Anna' });
  await step(() => object.applySnapshot({ settings: { users: {} } }));
  expect(texts('h1')).toEqual(['Anna']);
  await step(() => draft.discard());
  expect(navigator.entries).toHaveLength(0);
});

test('a switch changes one notification channel of a contact and keeps the others', async () => {
  const config = withSettings({ id: 'c', kind: 'contacts', path: 'settings.users', channels: ['voice', 'sms'] });
  const ann = { name: 'Ann', phone: '+79001234567', notifications: { voice: true, sms: false } };
  const { object, foreground } = openTestObject(config, { settings: { users: { 0: ann } } });
  const draft = new ContactsDraft(object, controlsOf(object)[0] as ContactsControl, foreground);
  draft.open();
  const navigator = await drawNavigator({});
  await step(() => void navigator.push(ContactPage, { draft, slot: 0, shownChannels: ['voice', 'sms'] }));
  await press('contact.notification.sms');
  expect(draft.contacts[0]!.notifications).toEqual({ voice: true, sms: true });
  await press('contact.notification.voice');
  expect(draft.contacts[0]!.notifications).toEqual({ voice: false, sms: true });
});
