import { runInAction } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { openTestObject, withSettings } from '../../core/catalog/binding/testObject';
import { controlsOf } from '../../core/catalog/binding/values';
import type { ContactsControl } from '../../core/catalog/controls';
import type { JsonMap } from '../../core/json/json';
import { applyObjectEvent } from '../../core/objects/objectEvents';
import { makeStore } from '../../core/objects/testStore';
import { settle } from '../../core/realtime/testStreams';
import { phoneProblem, readContacts, storedPhone } from './contacts';
import { ContactsDraft } from './contactsDraft';

const settled = () => new Promise((resolve) => setTimeout(resolve));
const ann = { name: 'Анна', phone: '+79001234567', notifications: { voice: true } };

test.each([
  ['8 (900) 123-45-67', '+79001234567'],
  ['9001234567', '+79001234567'],
  ['+7900123456789', '+79001234567'],
  ['', ''],
])('stores the phone number %j as %j', (typed, stored) => {
  expect(storedPhone(typed)).toBe(stored);
});

test.each([
  ['Анна', '', 'Укажите номер телефона'],
  ['', '900', 'Введите номер телефона полностью'],
  ['', '8001234567', 'Введите номер телефона полностью'],
  ['', '', undefined],
  ['Анна', '9001234567', undefined],
])('a contact named %j with the number %j has the problem %j', (name, phone, problem) => {
  expect(phoneProblem({ slot: 0, name, phone, notifications: {} })).toBe(problem);
});

test('reads the contacts by slot and ignores other entries', () => {
  const stored: JsonMap = {
    10: { name: 'a'.repeat(40) },
    2: { name: 'Дом &amp; &#34;сад&#x22;', phone: 7, notifications: { sms: 1, own: true } },
    note: ann,
  };
  expect(readContacts(stored, ['sms'])).toEqual([
    { slot: 2, name: 'Дом & "сад"', phone: '', notifications: { sms: false, own: true } },
    { slot: 10, name: 'a'.repeat(32), phone: '', notifications: { sms: false } },
  ]);
});

function edit() {
  const home = openTestObject(
    withSettings({ id: 'c', kind: 'contacts', path: 'settings.users', channels: ['voice'] }),
    {
      settings: { users: { 0: ann } },
    },
  );
  const draft = new ContactsDraft(home.object, controlsOf(home.object)[0] as ContactsControl, home.foreground);
  draft.open();
  return { ...home, draft };
}

test('contacts count as saved once the controller reports them, and updates do not overwrite edits', async () => {
  const { draft, sent, finish, object } = edit();
  draft.change(0, { name: ' Аня ' });
  object.applySnapshot({ settings: { users: { 0: { ...ann, name: 'Другая' } } } });
  expect(draft.contacts[0]!.name).toBe(' Аня ');
  const saving = draft.save();
  expect([draft.isBusy, draft.contacts[0]!.name]).toEqual([true, 'Аня']);
  await saving;
  expect(sent[0]!.data).toEqual({ settings: { users: { 0: { ...ann, name: 'Аня' } } } });
  expect(draft.canSave).toBe(false);
  finish(1);
  await settled();
  expect([draft.isBusy, draft.isChanged, draft.error]).toEqual([false, false, undefined]);
  object.applySnapshot({ settings: { users: { 0: { ...ann, name: 'Новая' } } } });
  expect(draft.contacts[0]!.name).toBe('Новая');
});

test('a contact changed elsewhere is kept, before a save and while it is pending', async () => {
  const { draft, sent, finish, object } = edit();
  const otto = { name: 'Отто', phone: '+79007654321', notifications: { voice: false } };
  const report = (first: JsonMap, second: JsonMap) =>
    object.applySnapshot({ settings: { users: { 0: first, 1: second } } });
  report(ann, { ...otto, name: '', phone: '' });
  draft.change(0, { name: 'Аня' });
  report(ann, otto);
  await draft.save();
  const anya = { ...ann, name: 'Аня' };
  expect(sent[0]!.data).toEqual({ settings: { users: { 0: anya, 1: otto } } });
  report(anya, { ...otto, name: 'Оттон' });
  finish(1);
  await settled();
  expect([draft.error, draft.isChanged, draft.contacts.map(({ name }) => name)]).toEqual([
    undefined,
    false,
    ['Аня', 'Оттон'],
  ]);
});

test.each([
  ['on its page, which keeps the changes', true],
  ['even after its page was closed', false],
])('contacts that cannot be sent are reported with the reason %s', async (_, isOpen) => {
  const { draft, object, store, notices } = edit();
  draft.change(0, { name: 'Аня' });
  store.closeObject(object);
  store.openObject(object, { subscribe: false, send: () => Promise.reject(new Error('The link broke')) });
  const saving = draft.save();
  if (!isOpen) {
    draft.close();
    store.closeObject(object);
  }
  await saving;
  expect(notices.current?.title).toBe('The link broke');
  expect([draft.error, draft.isUnsaved, draft.canSave]).toEqual(['Ошибка при сохранении', true, isOpen]);
});

test('while another phone saves contacts, own ones that were refused or cannot be sent stay unsaved', async () => {
  const { draft, object, store } = edit();
  const data = { settings: { users: { 1: ann } } };
  const saveElsewhere = () => applyObjectEvent(object, 'update', { commands: { other: { object_id: 5, data } } });
  draft.change(0, { name: 'Аня' });
  store.closeObject(object);
  const send = async () => {
    saveElsewhere();
    throw new Error('Busy');
  };
  store.openObject(object, { subscribe: false, send });
  await draft.save();
  expect([draft.isBusy, draft.isUnsaved, draft.error]).toEqual([true, true, 'Ошибка при сохранении']);
  expect(await draft.save()).toBe('Ошибка при сохранении');
});

test('refused changes are kept with an error, until the controller reports them after all', async () => {
  const { draft, finish, object } = edit();
  draft.change(0, { name: 'Аня' });
  await draft.save();
  finish(1, { code: 1 });
  await settled();
  expect([draft.error, draft.contacts[0]!.name, draft.canSave]).toEqual(['Ошибка при сохранении', 'Аня', true]);
  object.applySnapshot({ settings: { users: { 0: { ...ann, name: 'Аня' } } } });
  expect([draft.error, draft.isChanged]).toEqual([undefined, false]);
});

test.each([
  ['while its name is edited here', true],
  ['even if the app was in the background and learns of it only after the save has begun', false],
])('a phone number that another phone has changed is kept, %s', async (_, isActive) => {
  const { draft, sent, finish, object, foreground } = edit();
  draft.change(0, { name: 'Аня' });
  runInAction(() => (foreground.isActive = isActive));
  runInAction(() => (foreground.isActive = true));
  const moved = { ...ann, phone: '+79007654321' };
  const tell = () => object.applySnapshot({ settings: { users: { 0: moved } } });
  if (isActive) tell();
  const saving = draft.save();
  if (!isActive) tell();
  await saving;
  expect(sent[0]!.data).toEqual({ settings: { users: { 0: { ...moved, name: 'Аня' } } } });
  finish(1);
  await settled();
  expect([draft.error, draft.isChanged]).toEqual([undefined, false]);
});

test('contacts saved right after the return to the app are sent even if the app goes to the background again', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { store, listed, setActive, foreground, sent } = makeStore('v4', [
    { id: 7, type: 0x1001006, name: 'House', settings: { users: { 0: ann } } },
  ]);
  const object = listed(7);
  store.openObject(object);
  await settle(100);
  const draft = new ContactsDraft(object, controlsOf(edit().object)[0] as ContactsControl, foreground);
  draft.open();
  draft.change(0, { name: 'Аня' });
  setActive(false);
  setActive(true);
  void draft.save();
  expect(draft.isWaiting).toBe(true);
  setActive(false);
  await settle(4000);
  expect(sent()).toMatchObject([{ payload: { settings: { users: { 0: { name: 'Аня' } } } } }]);
});
