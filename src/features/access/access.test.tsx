import { expect, onTestFinished, test, vi } from 'vitest';
import { loseAnswer, openHome } from '../../../tests/home';
import type { Person } from '../../core/sharing/people';
import { memoryPreferences } from '../../platform/preferences';
import { press, pressEscape, step, texts, type } from '../../ui/navigation/testStage';
import AccessPage from './AccessPage';
import { confirmAnswer } from './answerPerson';
import GrantsPage from './GrantsPage';
import { PeopleList } from './peopleList';

async function openPeople() {
  const home = await openHome();
  const { navigator } = home;
  await step(() => void navigator.push(AccessPage, {}));
  const answers = () =>
    home.cloud.calls.filter(({ path }) => path.endsWith('/status')).map(({ params }) => params as unknown);
  return { ...home, answers };
}

const rows = () => texts('[data-testid^="access.friend."]').length;

/** Long-presses the first row, which starts a selection. */
async function hold() {
  const row = document.querySelector('[data-testid^="access.friend."], [data-testid^="access.technician."]')!;
  await step(() => row.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true })));
}

const aliasField = () => document.querySelector<HTMLInputElement>('[data-testid="access.member.alias"]');

/** Opens a friend's page, and types an alias. */
async function typeAlias(friendId: number, alias: string) {
  await press(`access.friend.${friendId}`);
  await expect.poll(aliasField).not.toBeNull();
  await type(aliasField()!, alias);
}

test('when several invitations are withdrawn, the one that the cloud refuses stays selected', async () => {
  const { cloud, hub, answers } = await openPeople();
  for (const name of ['zoe', 'yan', 'xenia']) await hub.sharing.invite({ email: `${name}@home.test` });
  await press('access.friends.status.outgoing');
  await expect.poll(rows).toBe(3);
  await hold();
  await press('access.friends.select-all');
  expect(texts('h1').at(-1)).toBe('Selected: 3');
  await press('access.friends.batch.cancel');
  cloud.fail('PATCH access/friends/5/status', { error: 1002 });
  await press('access.confirm.submit');
  await expect.poll(() => texts('[role=alert]').join()).toMatch(/^Failed: 1 of 3\. ./);
  expect(answers()).toHaveLength(3);
  expect([rows(), texts('h1').at(-1)]).toEqual([1, 'Selected: 1']);
});

test('people whose answer the cloud refuses stay selected, however far down the list', async () => {
  const { app, cloud, hub } = await openHome();
  for (let at = 0; at < 60; at++) await hub.sharing.invite({ email: `guest-${at}@home.test` });
  const list = new PeopleList(hub, app.notices);
  list.setQuery({ status: 'outgoing' });
  await expect.poll(() => list.people.people.length).toBe(25);
  await list.people.loadRest();
  const refused = [3, 57].map((at) => list.people.people[at]!);
  for (const person of [...refused, list.people.people[40]!]) list.selection.begin(person);
  for (const { id } of refused) cloud.fail(`PATCH access/friends/${id}/status`, { error: 1002 });
  await list.answerAll('cancel');
  expect(list.selection.items.map(({ email }) => email)).toEqual(refused.map(({ email }) => email));
  list.close();
});

test('a user who has left the page is told how many answers the cloud has refused', async () => {
  const { app, hub, navigator } = await openPeople();
  await hub.sharing.invite({ email: 'zoe@home.test' });
  await press('access.friends.status.outgoing');
  await expect.poll(rows).toBe(1);
  await hold();
  await press('access.friends.batch.cancel');
  let refuse = (_error: Error) => {};
  vi.spyOn(hub.sharing, 'answer').mockReturnValue(new Promise((_, refused) => (refuse = refused)));
  await press('access.confirm.submit');
  await step(() => navigator.close(navigator.top!));
  refuse(new Error('No right'));
  await expect.poll(() => app.notices.current?.title).toBe('Failed: 1 of 1. No right');
});

test('a friend’s request is counted until it is accepted', async () => {
  const { hub } = await openPeople();
  await expect.poll(() => texts('[data-testid="access.friends.incoming-count"]')).toEqual(['1']);
  await press('access.friends.status.incoming');
  await expect.poll(rows).toBe(1);
  await press('access.friend.3');
  await expect.poll(() => texts('button')).toContain('Accept');
  await press('access.member.accept');
  await expect.poll(() => hub.accountFeed.access.friends).toBe(0);
  await expect.poll(() => texts('[data-testid="access.member.remove"]')).toHaveLength(1);
  await press('nav.back');
  await press('access.friends.status.accepted');
  await expect.poll(rows).toBe(3);
});

test('a friend’s page reports no failure if only the response to an answer got lost', async () => {
  const { app } = await openPeople();
  await press('access.friends.status.incoming');
  await expect.poll(rows).toBe(1);
  await press('access.friend.3');
  await expect.poll(() => texts('button')).toContain('Accept');
  loseAnswer(app);
  await press('access.member.accept');
  await expect.poll(() => texts('[data-testid="access.member.remove"]')).toHaveLength(1);
  await expect.poll(() => texts('[role=alert]')).toEqual([]);
});

test('the page of a friend who is removed closes even if the response got lost, but not after a refusal', async () => {
  const { app, cloud, hub, navigator } = await openPeople();
  await hub.sharing.answer('friends', 3, 'reject');
  await press('access.friends.status.rejected');
  await expect.poll(rows).toBe(1);
  const page = navigator.top;
  await press('access.friend.3');
  await expect.poll(() => texts('[data-testid="access.member.cancel"]')).toHaveLength(1);
  cloud.fail('PATCH access/friends/:id/status', { error: 1002 });
  await press('access.member.cancel');
  await press('access.confirm.submit');
  await expect.poll(() => texts('[role=alert]').join()).toMatch(/^Could not save/);
  loseAnswer(app);
  await press('access.member.cancel');
  await press('access.confirm.submit');
  await expect.poll(() => navigator.top).toBe(page);
  await expect.poll(rows).toBe(0);
});

test('a friend’s page reports that an invitation could not be withdrawn, even if the friend has just rejected it', async () => {
  const { cloud, hub } = await openPeople();
  await hub.sharing.invite({ email: 'zoe@home.test' });
  await press('access.friends.status.outgoing');
  await expect.poll(rows).toBe(1);
  await press('access.friend.4');
  await expect.poll(() => texts('[data-testid="access.member.cancel"]')).toHaveLength(1);
  await hub.sharing.answer('friends', 4, 'reject');
  cloud.fail('PATCH access/friends/:id/status', { error: 1002 });
  await press('access.member.cancel');
  await press('access.confirm.submit');
  await expect.poll(() => document.body.textContent).not.toContain('has not answered yet');
  expect(texts('[role=alert]').join()).toMatch(/^Could not save/);
});

test('a friend’s page shows a request as accepted even if the response to that got lost', async () => {
  const { app, cloud } = await openPeople();
  await press('access.friends.status.incoming');
  await expect.poll(rows).toBe(1);
  await press('access.friend.3');
  await expect.poll(() => texts('button')).toContain('Accept');
  loseAnswer(app);
  cloud.fail('GET access/friends/3', 'drop');
  await press('access.member.accept');
  await press('access.member.retry');
  await expect.poll(() => texts('[data-testid="access.member.remove"]')).toHaveLength(1);
  expect(texts('[role=alert]')).toEqual(['Could not save. Server did not respond. Try again.']);
});

test('a request that was accepted from the list is no longer counted, even if the response to that got lost', async () => {
  const preferences = memoryPreferences();
  await preferences.write('qelvo_setup_v1', JSON.stringify({ cloud_server_url: 'http://box.home.localhost:4180' }));
  const { app, hub } = await openHome(undefined, { preferences });
  const list = new PeopleList(hub, app.notices);
  list.setQuery({ status: 'incoming' });
  await expect.poll(() => list.people.people.length).toBe(1);
  await hub.accountFeed.refreshAccess();
  expect(hub.accountFeed.access.friends).toBe(1);
  list.selection.toggleAll();
  loseAnswer(app);
  await list.answerAll('accept');
  expect(hub.accountFeed.access.friends).toBe(0);
  list.close();
});

test('a friend’s page shows that it could not be reloaded after an answer', async () => {
  const { cloud } = await openPeople();
  await press('access.friends.status.incoming');
  await expect.poll(rows).toBe(1);
  await press('access.friend.3');
  await expect.poll(() => texts('button')).toContain('Accept');
  const seen: (string | null)[] = [];
  Element.prototype.scrollIntoView = function (this: Element) {
    seen.push(this.getAttribute('role'));
  };
  cloud.fail('GET access/friends/3', { status: 502 });
  await press('access.member.accept');
  await expect.poll(() => texts('[role=alert]')).toHaveLength(1);
  expect(seen).toEqual(['alert']);
  await press('access.member.retry');
  await expect.poll(() => texts('[role=alert]')).toEqual([]);
});

test.each([
  ['the friend’s page', false],
  ['all pages of friends, and came back,', true],
])('a friend who was accepted just before the user left %s is no longer listed as waiting', async (_, leavesList) => {
  const { cloud, navigator } = await openPeople();
  await press('access.friends.status.incoming');
  await expect.poll(rows).toBe(1);
  await press('access.friend.3');
  await expect.poll(() => texts('button')).toContain('Accept');
  let answer = () => {};
  const late = new Promise<void>((resolve) => (answer = resolve));
  cloud.fail('PATCH access/friends/3/status', { late });
  await press('access.member.accept');
  await press('nav.back');
  if (leavesList) {
    await step(() => navigator.back());
    await step(() => void navigator.push(AccessPage, {}));
    await press('access.friends.status.incoming');
    await vi.waitUntil(() => rows() === 1, { timeout: 5000 });
  }
  answer();
  await expect.poll(rows).toBe(0);
});

test('a user who has left a friend’s page is told that the cloud has refused the answer', async () => {
  const { app, cloud, hub } = await openPeople();
  await press('access.friends.status.incoming');
  await expect.poll(rows).toBe(1);
  await press('access.friend.3');
  await expect.poll(() => texts('button')).toContain('Accept');
  cloud.fail('PATCH access/friends/3/status', { error: 5022 });
  let release = () => {};
  const hasLeft = new Promise<void>((resolve) => (release = resolve));
  const answer = hub.sharing.answer.bind(hub.sharing);
  vi.spyOn(hub.sharing, 'answer').mockImplementation((...all) => hasLeft.then(() => answer(...all)));
  await press('access.member.accept');
  await press('nav.back');
  release();
  await expect.poll(() => app.notices.current?.title).toMatch(/.: The system is offline$/);
});

test('going back saves a friend’s alias; after a refusal, going back again discards it', async () => {
  const { cloud } = await openPeople();
  const tries = () => cloud.calls.filter(({ path }) => path.endsWith('/alias')).length;
  const open = async () => {
    await expect.poll(() => texts('[data-testid="access.friend.1"]')).toHaveLength(1);
    await press('access.friend.1');
    await expect.poll(aliasField).not.toBeNull();
  };
  await open();
  await step(() => aliasField()!.focus());
  await type(aliasField()!, 'B');
  await pressEscape(aliasField()!);
  await press('nav.back');
  expect(tries()).toBe(0);
  await open();
  await type(aliasField()!, 'Bo');
  cloud.fail('PUT access/friends/alias', { error: 5022 });
  await press('nav.back');
  await expect.poll(() => texts('[role=alert]')).toHaveLength(1);
  await press('nav.back');
  expect([aliasField(), tries()]).toEqual([null, 1]);
  await open();
  await type(aliasField()!, 'Bob');
  await press('nav.back');
  await expect.poll(() => document.body.textContent).toContain('Bob');
});

test('a tapped push that replaces a friend’s page saves the alias', async () => {
  const { cloud, navigator } = await openPeople();
  await expect.poll(rows).toBe(2);
  await typeAlias(1, 'Bob');
  vi.spyOn(navigator, 'go').mockImplementation(() => navigator.close(navigator.top!));
  await step(() => navigator.leaveFor('/object/602'));
  expect(aliasField()).toBeNull();
  const aliases = () => cloud.calls.filter(({ path }) => path.endsWith('/alias')).map(({ params }) => params.alias);
  await expect.poll(aliases).toEqual(['Bob']);
});

test('going back saves a friend’s alias even if the acceptance of the friend is still in flight', async () => {
  const { cloud } = await openPeople();
  await press('access.friends.status.incoming');
  await expect.poll(rows).toBe(1);
  await typeAlias(3, 'Gardener');
  cloud.fail('PATCH access/friends/3/status', { late: 300 });
  await press('access.member.accept');
  await press('nav.back');
  await expect.poll(aliasField).toBeNull();
  await press('access.friends.status.accepted');
  await expect.poll(() => document.body.textContent).toContain('Gardener');
});

test('going back with a new alias shows that an answer in flight was refused', async () => {
  const { hub } = await openPeople();
  await press('access.friends.status.incoming');
  await expect.poll(rows).toBe(1);
  await typeAlias(3, 'Gardener');
  let refuse = (_error: Error) => {};
  vi.spyOn(hub.sharing, 'answer').mockReturnValue(new Promise((_, refused) => (refuse = refused)));
  await press('access.member.accept');
  await press('nav.back');
  refuse(new Error('No right'));
  await expect.poll(() => texts('[role=alert]')).toEqual(['Could not save. No right']);
  await press('nav.back');
  await expect.poll(() => document.body.textContent).toContain('Gardener');
});

test('a removed friend gets no alias', async () => {
  const { app, cloud, hub } = await openPeople();
  await expect.poll(rows).toBe(2);
  await typeAlias(1, 'Bob');
  cloud.fail('PATCH access/friends/1/status', { late: 50 });
  await press('access.member.remove');
  await press('access.confirm.submit');
  await press('nav.back');
  await hub.sharing.settled;
  await expect.poll(rows).toBe(1);
  expect(app.notices.current).toBeUndefined();
});

test('a removal that is refused while the friend’s page slides out is told in a notice', async () => {
  const { app, hub } = await openPeople();
  await expect.poll(rows).toBe(2);
  await press('access.friend.1');
  await expect.poll(() => texts('[data-testid="access.member.remove"]')).toHaveLength(1);
  let refuse = (_error: Error) => {};
  vi.spyOn(hub.sharing, 'answer').mockReturnValue(new Promise((_, refused) => (refuse = refused)));
  await press('access.member.remove');
  await press('access.confirm.submit');
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  Object.assign(Element.prototype, { animate: () => ({ finished: new Promise(() => {}) }) });
  onTestFinished(() => void Reflect.deleteProperty(Element.prototype, 'animate'));
  await press('nav.back');
  refuse(new Error('No right'));
  await expect.poll(() => app.notices.current?.title).toContain('No right');
});

test('an invitation is listed even if the answer to it got lost', async () => {
  const { app } = await openPeople();
  await press('access.friends.status.outgoing');
  await press('access.friends.add');
  const email = () => document.querySelector<HTMLInputElement>('[data-testid="access.invite.email"]');
  await expect.poll(email).not.toBeNull();
  await type(email()!, 'zoe@home.test');
  loseAnswer(app);
  await press('access.invite.submit');
  await expect.poll(() => texts('[role=alert]').join()).toContain('it may be there already');
  await press('access.invite.close');
  await expect.poll(rows).toBe(1);
});

test('a technician who was removed is shown as rejected, with nothing left to answer', async () => {
  const { answers } = await openPeople();
  await press('access.kind.technicians');
  await expect.poll(() => texts('[data-testid^="access.technician."]').length).toBe(1);
  await press('access.technician.7');
  await expect.poll(() => texts('button')).toContain('Remove');
  await press('access.technician.remove');
  await press('access.confirm.submit');
  await expect.poll(() => texts('p').join()).toContain('Declined. The installer has no access.');
  expect(answers()).toEqual([{ status: 2 }]);
  expect(texts('[data-testid^="access.technician."]:not([data-testid$=".back"])')).toEqual([]);
});

test('a technician is accepted only after a warning', async () => {
  const { navigator } = await openHome();
  const answers: boolean[] = [];
  for (const choice of ['access.confirm.cancel', 'access.confirm.submit']) {
    await step(() => void confirmAnswer(navigator, 'accept', { kind: 'technicians' }).then((is) => answers.push(is)));
    expect(texts('[role=alertdialog] p, [role=dialog] p').join()).toContain('full access');
    await press(choice);
  }
  expect(answers).toEqual([false, true]);
});

test('a user who accepts several technicians is told that one of them is their own account', async () => {
  const { app } = await openPeople();
  const technicians = [8, 9].map((id) => ({ id, is_own_account: id === 8 }));
  vi.spyOn(app.newCabinet, 'v3Call').mockResolvedValue({ technicians });
  await press('access.kind.technicians');
  await press('access.technicians.status.incoming');
  await expect.poll(() => texts('[data-testid="access.technician.9"]')).toHaveLength(1);
  await hold();
  await press('access.technicians.select-all');
  await press('access.technicians.batch.accept');
  expect(texts('[role=alertdialog] p, [role=dialog] p').join()).toContain('One of the requests comes from your own');
});

test('the end of a migration is reported even while people are being selected', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const { app, cloud, navigator } = await openHome();
  cloud.account('ann@home.test', 'new')!.home.fromOldCabinet.add(412);
  await app.newCabinet.accountRequest('sharing/ze2_migration', { method: 'POST', params: { system_ids: [412] } });
  await step(() => void navigator.push(AccessPage, {}));
  await expect.poll(() => texts('button')).toContain('On its way');
  await hold();
  expect(texts('h1').at(-1)).toBe('Selected: 1');
  await vi.advanceTimersByTimeAsync(12_000);
  expect(app.notices.current?.title).toBe('The access has been brought over');
});

test('objects to share are listed with their controller, if there are several', async () => {
  const { cloud, navigator } = await openHome();
  cloud.account('ann@home.test', 'new')!.home.set(230, 'name', 'House');
  await step(() => void navigator.push(GrantsPage, { friend: { userId: 501 } as Person, mode: 'own' }));
  const ends = () =>
    [33, 91, 412].map((id) => texts(`[data-testid="access.object.${id}"] + * small`)[0]?.split(' · ')[1]);
  await expect.poll(ends).toEqual(['House QC40-000412', 'Greenhouse', 'QC40-000412']);
});

test('an object that a friend may use is listed even if the answer to its sharing got lost', async () => {
  const { app, navigator } = await openHome();
  const friend = { userId: 501, name: 'Boris', alias: '', email: 'boris@home.test' } as Person;
  await step(() => void navigator.push(GrantsPage, { friend, mode: 'given' }));
  const find = (id: string) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`);
  for (const id of ['access.grant', 'access.object.602', 'access.recipient.501', 'access.permission.2']) {
    await expect.poll(() => find(id)).not.toBe(null);
    await step(() => find(id)!.click());
  }
  await expect.poll(() => find('access.permission.submit')).not.toBe(null);
  loseAnswer(app);
  await press('access.permission.submit');
  await expect.poll(() => texts('[role=alert]')).toHaveLength(1);
  await press('decision.cancel');
  await expect.poll(() => find('access.object.602.permission')).not.toBe(null);
});

test('a friend’s access level is not shown as missing while it is unknown', async () => {
  const preferences = memoryPreferences();
  await preferences.write('qelvo_setup_v1', JSON.stringify({ cloud_server_url: 'http://box.home.localhost:4180' }));
  const { cloud, navigator } = await openHome(undefined, { preferences });
  cloud.account('ann@home.test', 'new')!.home.share(602, 501, 3);
  cloud.fail('devices/list/sharing', { status: 502 });
  await step(() => void navigator.push(GrantsPage, { friend: { userId: 501 } as Person, mode: 'given' }));
  const label = () => texts('[data-testid="access.object.602.permission"]');
  await expect.poll(label).toEqual(['Access']);
  await expect.poll(() => texts('[role=alert]')).toHaveLength(1);
  await press('Refresh');
  await expect.poll(label).toEqual(['Full access']);
});

test('an object that the user has given up is no longer listed even if the answer to that got lost', async () => {
  const { app, cloud, navigator } = await openHome();
  const { home } = cloud.account('ann@home.test', 'new')!;
  home.owners.set(97, 501);
  home.set(97, 'access.sharing', 2);
  await step(() => void navigator.push(GrantsPage, { friend: { userId: 501 } as Person, mode: 'received' }));
  const buttons = () => texts('[data-testid="access.object.97.refuse"]');
  await expect.poll(buttons).toHaveLength(1);
  await press('access.object.97.refuse');
  loseAnswer(app);
  await press('access.refuse.confirm');
  await expect.poll(buttons).toEqual([]);
});
