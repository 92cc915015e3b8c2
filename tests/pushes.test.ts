import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp();
afterAll(app.close);

/** Replaces the browser's notifications, which tests can't click. */
const notifications = () => {
  const shown: { title: string; onclick?: () => void; close(): void }[] = [];
  const createNotification = (title: string) => {
    const notification = { title, close() {} };
    shown.push(notification);
    return notification;
  };
  const Stub = function Notification(title: string) {
    return createNotification(title);
  };
  const permissionApi = { permission: 'granted', requestPermission: async () => 'granted' };
  Object.assign(globalThis, { shown, Notification: Object.assign(Stub, permissionApi) });
};

test('a tap on a push opens its event; the widget is up to date until the sign-out', async () => {
  const { cloud } = app;
  const page = await app.newPhone();
  await page.addInitScript(notifications);
  await page.reload();
  await app.signIn(page);
  const tokens = () => cloud.calls.filter(({ path }) => path.endsWith('mobile/token')).map(({ params }) => params);
  await expect.poll(tokens).toEqual([{ platform: 'android', token: expect.any(String) }]);
  const event = {
    created_at: Date.now(),
    event_code: 52,
    text: '{OBJECT}: leak',
    payload: { object: { name: 'Hall' } },
  };
  const ann = cloud.account('ann@home.test', 'new')!;
  cloud.pushes.send(ann, { title: 'Hall', body: 'Leak', data: { event: JSON.stringify(event) } });
  await expect.poll(() => page.evaluate('shown.length')).toBe(1);
  await page.evaluate('shown[0].onclick()');
  const text = page.getByTestId('journal.record.text');
  await expect.poll(() => text.textContent()).toBe('Hall: leak');
  // The event's page covers the one that the next push is about.
  cloud.pushes.send(ann, { title: 'Home', body: 'All is well', data: { route: '/main' } });
  await expect.poll(() => page.evaluate('shown.length')).toBe(2);
  await page.evaluate('shown[1].onclick()');
  await text.waitFor({ state: 'detached' });

  const names = () => page.evaluate(() => localStorage.getItem('widget.names'));
  await expect.poll(names).toContain('Living room');

  // The widget is refreshed while the app is in the background.
  const setVisible = (value: string) =>
    page.evaluate((visibilityState) => {
      Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, value);
  await setVisible('hidden');
  cloud.account('ann@home.test', 'new')!.home.set(33, 'name', 'Attic');
  const screen = await page.context().newPage();
  await screen.goto(`${app.address}/widget`);
  await screen.getByTestId('widget.refresh').click();
  await screen.getByText('Attic').waitFor();
  await setVisible('visible');

  await page.getByTestId('tabs.more').click();
  await page.getByTestId('settings.exit-account').click();
  await page.getByTestId('exit').click();
  await expect.poll(names).toBe('');
  await expect
    .poll(() => cloud.pushes.isRegistered(String(tokens()[0]!.token), cloud.account('ann@home.test', 'new')!))
    .toBe(false);
});

test('a screen found by search or a tapped push opens once the user has decided what becomes of unsaved changes', async () => {
  const { cloud } = app;
  const page = await app.newPhone();
  await page.addInitScript(notifications);
  await page.reload();
  await app.signIn(page);
  await page.goto(`${app.address}/device/412?tab=settings`);
  // The page with the changes is covered by that of one contact.
  await page.getByTestId('contacts.0').click();
  await page.getByTestId('contact.name').fill('Eva');
  await page.keyboard.press('Control+k');
  await page.getByTestId('search.tab.devices').click();
  await page.getByTestId('unsaved.save').waitFor();
  await page.keyboard.press('Escape');
  await page.getByTestId('unsaved.save').waitFor({ state: 'detached' });
  const ann = cloud.account('ann@home.test', 'new')!;
  await expect
    .poll(() => {
      cloud.pushes.send(ann, { title: 'Lamp', body: 'On', data: { object_id: '33' } });
      return page.evaluate("shown.some(({ title }) => title === 'Lamp')");
    })
    .toBe(true);
  // The home can have sent other pushes meanwhile.
  await page.evaluate("shown.find(({ title }) => title === 'Lamp').onclick()");
  await page.getByTestId('unsaved.save').click();
  await page.waitForURL('**/device/33?*');
  await expect.poll(() => JSON.stringify(ann.home.objects.get(412))).toContain('"Eva"');
});
