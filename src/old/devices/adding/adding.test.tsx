import { beforeAll, expect, test, vi } from 'vitest';
import { askToRemove } from '../../../controls/old/askToRemove';
import type { JsonMap } from '../../../core/json/json';
import { SystemRecord } from '../../../core/model/old/records/systems';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../ui/navigation/testStage';
import { choose, openWindow } from '../testWindow';
import { addToSystem } from './addToSystem';
import MeterSearchPage from './MeterSearchPage';
import PortGuidePage from './PortGuidePage';
import { readInputs, sendInputs } from './sensorInputs';
import SensorInputsPage from './SensorInputsPage';
import SerialNumberPage from './SerialNumberPage';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../ObjectWindow'),
    import('../kinds/analogSensor'),
    import('../../../ui/choices/OptionSheet'),
  ]);
});

const cottage = 3012;

/** Opens a window over the stand-in cloud, and adds the record of its controller. */
async function enter(changes: JsonMap = {}) {
  const window = await openWindow((home) => {
    for (const [path, value] of Object.entries(changes)) home.set(cottage, path, value);
    return 3101;
  });
  window.newRequests();
  return { ...window, system: new SystemRecord(window.home.get(cottage)!) };
}
const field = () => document.querySelector<HTMLInputElement>('input[data-testid="add.serial"]')!;

test('only a number of the right form is sent, and only a refusal means that the device was added before', async () => {
  const { navigator, system, newRequests, noticeTitles, cloud } = await enter();
  let result: unknown;
  await step(() => void navigator.push(SerialNumberPage, { system }).then((value) => (result = value)));
  await type(field(), '861234567890123');
  await press('add.submit');
  expect([newRequests(), noticeTitles.at(-1)]).toEqual([[], 'Serial number']);
  await type(field(), 'abo-123-456-789');
  cloud.fail('task/add_device_by_sn', { error: 5000010012 });
  await press('add.submit');
  await expect.poll(() => noticeTitles.at(-1)).toBe('The device already belongs to a controller');
  cloud.fail('task/add_device_by_sn', { body: '{"exceptions":[{"code":5000010012}]}' });
  await press('add.submit');
  await expect.poll(() => noticeTitles).toHaveLength(3);
  expect([noticeTitles.at(-1), result]).toEqual(['The device already belongs to a controller', undefined]);
  cloud.fail('task/add_device_by_sn', { status: 502 });
  await press('add.submit');
  await expect.poll(() => noticeTitles.at(-1)).toContain('Unable to connect to the server');
  await step(() => field().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })));
  await expect.poll(() => result).toBe(true);
  expect(newRequests().at(-1)!.params).toMatchObject({ serial_number: 'AB0123456789', object_id: cottage });
});

test.each([
  ['ann@home.test', 502, 'The controller has been added.', true],
  ['ann@home.test', 200, 'ann@home.test has already added this system', undefined],
  ['bob@home.test', 502, 'bob@home.test has already added this system', undefined],
])(
  'a controller that %s has already, after an answer %i to the first try: %s',
  async (email, status, notice, isAdded) => {
    const { navigator, noticeTitles, cloud, app } = await enter();
    Object.assign(app, { session: { isAccount: (other: string) => other === 'ann@home.test' } });
    let result: unknown;
    await step(() => void navigator.push(SerialNumberPage, {}).then((value) => (result = value)));
    await type(field(), '861234567890123');
    const exceptions = [{ code: 5000010087, parameters: { email } }];
    const refusal = { body: JSON.stringify({ success: false, exceptions }) };
    cloud.fail('user/registrate_3x_system', status === 200 ? refusal : { status });
    await press('add.submit');
    await expect.poll(() => noticeTitles).toHaveLength(1);
    cloud.fail('user/registrate_3x_system', refusal);
    await press('add.submit');
    await expect.poll(() => noticeTitles).toHaveLength(2);
    expect([noticeTitles.at(-1), result]).toEqual([expect.stringContaining(notice), isAdded]);
  },
);

test('a double tap opens one scanner', async () => {
  const { navigator, system, app } = await enter();
  const scanCode = vi.spyOn(app.platform, 'scanCode').mockReturnValue(new Promise(() => {}));
  await step(() => void navigator.push(SerialNumberPage, { system }));
  await press('add.scan');
  await press('add.scan');
  expect(scanCode).toHaveBeenCalledOnce();
});

test('a choice of controllers that loads slowly opens no longer once the user has opened another page', async () => {
  const { navigator, system, cloud, app } = await enter();
  let answer = () => {};
  cloud.fail('objects/list', { late: new Promise<void>((resolve) => (answer = resolve)) });
  const adding = addToSystem({ app, navigator });
  await step(() => void navigator.push(MeterSearchPage, { system }));
  answer();
  await adding;
  expect(navigator.entries.length).toBe(2);
});

test('the button "УСТ" sends its command to the controller or to the adapter, once for a double tap', async () => {
  const { navigator, system, newRequests, noticeTitles, cloud } = await enter();
  await step(() => void navigator.push(PortGuidePage, { port: 'keys', record: system }));
  cloud.fail('task/send_command_to_3x_system', { late: 50 });
  await press('ports.set');
  await press('ports.set');
  await expect.poll(() => noticeTitles).toEqual(['The command has been sent.']);
  expect(newRequests()).toMatchObject([
    { path: '/api/task/send_command_to_3x_system', params: { command: 'ust', id_object: cottage } },
  ]);
  cloud.fail('task/add_lora_adapter_device', { error: 5000010034 });
  await step(() => void navigator.push(PortGuidePage, { port: 'adapter', record: system }));
  await press('ports.set');
  await expect.poll(() => noticeTitles.at(-1)).toContain('5000010034');
});

test('a double tap starts only one search for a meter', async () => {
  const { navigator, system, newRequests, cloud } = await enter();
  await step(() => void navigator.push(MeterSearchPage, { system }));
  let respond = () => {};
  cloud.fail('v1/task/add_counter', { late: new Promise<void>((resolve) => (respond = resolve)) });
  await press('meter.search');
  await press('meter.search');
  respond();
  await expect.poll(() => texts('[role=timer]')).toEqual(['2:00']);
  expect(newRequests()).toMatchObject([{ path: '/api/v1/task/add_counter', params: { system_id: cottage } }]);
});

test('the sensors of all inputs are sent together, with those of other phones and those not reported yet', async () => {
  const { navigator, system, newRequests, home, cloud, lifecycle } = await enter({ cloud_type: 14723 });
  const hall = { 'info.iface': { group: 0, port: 3 }, 'info.channel_index': 2, cloud_type: 1857 };
  for (const [path, value] of Object.entries(hall)) home.set(3101, path, value);
  const saveSensor = async (input: number, type: number) => {
    await step(() => void navigator.push(SensorInputsPage, { system }));
    await expect.poll(() => texts('[data-testid="inputs.5"]').length).toBe(1);
    await press(`inputs.${input}`);
    await expect.poll(() => document.querySelector(`[data-testid="inputs.type.${type}"]`)).not.toBeNull();
    await step(() => document.querySelector<HTMLElement>(`[data-testid="inputs.type.${type}"]`)!.click());
    // Another phone.
    home.set(3101, 'cloud_type', 9999);
    newRequests();
    cloud.fail('objects/list', { late: 50 });
    await press('editor.save');
    // A user who puts the phone away at once.
    await step(() => (lifecycle.isActive = false));
    await expect.poll(() => navigator.entries.length).toBe(1);
    await step(() => (lifecycle.isActive = true));
    const request = newRequests().at(-1);
    expect(request!.params.devices).toMatchObject([1, 2, 3, 4, 5].map((channel_index) => ({ channel_index })));
    return (request!.params.devices as JsonMap[]).map((device) => device.type);
  };
  expect(await saveSensor(4, 1665)).toEqual([0, 9999, 0, 1665, 0]);
  expect(await saveSensor(1, 1441)).toEqual([1441, 9999, 0, 1665, 0]);
});

test('a user who leaves the inputs with unsaved sensors is asked whether to save them', async () => {
  const { navigator, system, noticeTitles, cloud } = await enter({ cloud_type: 14723 });
  await step(() => void navigator.push(SensorInputsPage, { system }));
  await expect.poll(() => texts('[data-testid="inputs.5"]').length).toBe(1);
  await choose('inputs.4', 'Leak sensor');
  await press('nav.back');
  cloud.fail('task/send_for_3x_system_sensor_types', { error: 1002, late: 100 });
  await press('unsaved.save');
  // An edit would be lost when the page closes.
  const lockedInputs = () => texts('[inert] [data-testid^="inputs."]');
  await expect.poll(lockedInputs).toHaveLength(5);
  await expect.poll(() => noticeTitles).toHaveLength(1);
  await expect.poll(lockedInputs).toHaveLength(0);
  expect(navigator.entries.length).toBe(2);
  await press('nav.back');
  await press('unsaved.drop');
  expect(navigator.entries.length).toBe(1);
});

test('a sensor that is removed right after it was set up doesn’t come back with the next change of another input', async () => {
  const { app, hub, navigator, system, home, holderAt } = await enter({ cloud_type: 14723 });
  await sendInputs(app.oldCabinet, system, [0, 1857, 0, 1665, 0], hub.sentInputs);
  home.put(9001, 1857, 'Hall', cottage, { 'info.iface': { group: 0, port: 3 }, 'info.channel_index': 2 });
  await step(() => void askToRemove({ app, hub, navigator }, holderAt(9001)));
  await press('record.remove.confirm');
  await expect.poll(() => home.objects.has(9001)).toBe(false);
  expect(await readInputs(app.oldCabinet, system, hub.sentInputs)).toEqual([0, 0, 0, 1665, 0]);
});
