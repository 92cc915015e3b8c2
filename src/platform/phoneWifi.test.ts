import { expect, test, vi } from 'vitest';
import { phoneWifi } from './phoneWifi';

const open = vi.hoisted(() => vi.fn());
vi.mock('@capacitor/core', () => ({ registerPlugin: () => ({ open }) }));

test.each([
  ['refuses', () => Promise.reject(new Error('Not available'))],
  ['fails to open', async () => ({ status: false })],
])('if the phone %s a page of its settings, the general settings open', async (_, answer) => {
  open.mockReset().mockImplementationOnce(answer).mockResolvedValue({ status: true });
  phoneWifi('192.168.4.1').openSettings('wifi');
  await expect.poll(() => open).toHaveBeenCalledTimes(2);
  expect(open.mock.calls).toEqual([
    [{ optionAndroid: 'wifi', optionIOS: 'wifi' }],
    [{ optionAndroid: 'settings', optionIOS: 'app' }],
  ]);
});
