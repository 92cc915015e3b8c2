import { beforeAll, expect, test } from 'vitest';
import { linkTo } from '../../../../cloud/oldHome';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts } from '../../../ui/navigation/testStage';
import { GuardTile } from '../../home/tiles/GuardTile';
import { openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../ObjectWindow'),
    import('../kinds/security'),
    import('../kinds/sensorReaction'),
    import('./SensorsPage'),
  ]);
});

const has = (id: string) => document.querySelector(`[data-testid="${id}"]`) !== null;

const choose = (value: number) =>
  step(() => document.querySelector<HTMLElement>(`[role=option][data-testid="option.${value}"]`)!.click());

async function open(kind: number, config: JsonMap, more: JsonMap = {}) {
  const { newRequests, ...window } = await openWindow((home) => {
    home.put(15, 1441, 'Door', 3012);
    home.put(16, 1665, 'Leak', 3012);
    home.put(17, 7041, 'Siren', 3012);
    home.put(4101, kind, 'Programme', 3012, { system_info_dev: 0x70, config, ...more });
    return 4101;
  });
  newRequests();
  const commands = () =>
    newRequests().flatMap(({ path, params: { token, id_object, ...params } }) => {
      expect(token).toBeTypeOf('string');
      return path.includes('/task/') ? [[path.split('/task/')[1], id_object, params]] : [];
    });
  return { ...window, commands };
}

test('sensors are added to a reaction by their ids as strings, and removed by their ids as numbers', async () => {
  const { commands } = await open(32771, { pau_alarm_delay: 65_535, sensors: [], flags: { active: true } });
  await press('alarm.sensors');
  await press('linked.add');
  await expect.poll(() => has('object.16')).toBe(true);
  await press('object.15');
  await press('object.16');
  await press('picker.save');
  await expect.poll(() => has('object.15.remove')).toBe(true);
  await press('object.15.remove');
  await press('linked.remove.confirm');
  await expect.poll(() => has('object.15.remove')).toBe(false);
  const of = 'sensors_to_reaction_on_sensors_program_3x_system';
  expect(commands()).toEqual([
    [`add_${of}`, 4101, { sensors: ['15', '16'] }],
    ['delete_sensors_from_reaction_on_sensors_program_3x_system', 4101, { sensors: [15] }],
  ]);
});

test('a sensor that another phone has added shows at once, though one was just removed here', async () => {
  const { home, holder } = await open(32769, { sensors: [linkTo(15)] });
  await press('alarm.sensors');
  await press('object.15.remove');
  await press('linked.remove.confirm');
  home.set(4101, 'config.sensors', [linkTo(15), linkTo(16)]);
  await step(() => holder.reload());
  await expect.poll(() => [15, 16].map((id) => has(`object.${id}.remove`))).toEqual([false, true]);
});

test('only a reaction that lasts until its reset can be reset', async () => {
  const { commands, noticeTitles } = await open(32771, { pau_alarm_delay: 65_535 });
  await press('reaction.reset');
  await press('programme.manual');
  await expect.poll(() => noticeTitles).toEqual(['Command sent']);
  expect(commands()).toEqual([
    ['reaction_on_sensors_reset_alarm', 4101, {}],
    ['send_reaction_on_sensors_program_3x_system', 4101, { active: true }],
  ]);
  await press('reaction.time');
  await choose(0);
  await press('nav.back');
  await expect.poll(() => has('reaction.reset')).toBe(false);
  expect(commands()).toEqual([['send_reaction_on_sensors_program_3x_system', 4101, { pau_alarm_delay: 0 }]]);
});

test('a guard gets both values of its siren together, and the word "delete" removes the siren', async () => {
  const config = { arm_mode_sound: { mode: 0, arm_disarm: 60 }, sound_device: linkTo(17) };
  const { cloud, commands } = await open(32769, config);
  const count = () => cloud.calls.filter(({ path }) => path.includes('/task/')).length;
  let answer = () => {};
  cloud.fail('task/send_security_program_3x_system', { late: new Promise<void>((resolve) => (answer = resolve)) });
  await press('guard.arm_mode_sound');
  await press('guard.siren');
  await choose(0);
  // If both were in flight at once, the older pair could arrive last.
  expect(count()).toBe(1);
  answer();
  await expect.poll(count).toBe(2);
  await press('nav.back');
  await press('alarm.sound_device');
  // Nothing has changed.
  await press('picker.save');
  await press('alarm.sound_device');
  await press('picker.clear');
  expect(commands().map(([, , params]) => params)).toEqual([
    { arm_mode_sound: { mode: 1, arm_disarm: 60 } },
    { arm_mode_sound: { mode: 1, arm_disarm: 0 } },
    { id_sound_device: 'delete' },
  ]);
});

test('a change of a siren keeps the duration that another phone has just set, even with numbers as strings', async () => {
  const config = { arm_mode_sound: { mode: '0', arm_disarm: '60' }, sound_device: linkTo(17) };
  const { home, commands } = await open(32769, config);
  home.set(4101, 'config.arm_mode_sound.arm_disarm', '0');
  await press('guard.arm_mode_sound');
  await expect
    .poll(commands)
    .toMatchObject([[expect.anything(), 4101, { arm_mode_sound: { mode: 1, arm_disarm: 0 } }]]);
});

test("a guard's head has the colour of the state that was just set, not of the last reported one", async () => {
  const { holder } = await open(32769, { flags: { security_active: 1 } }, { 'lk.state': 112 });
  const colour = () => document.querySelector<HTMLElement>('[data-testid="guard.state"]')!.style.background;
  const [red, grey, green] = ['#ff0000', '#8e8e93', '#0bc40b'];
  const seen = [colour()];
  await press('guard.state');
  seen.push(colour());
  await step(() => holder.setValue('lk.state', 113));
  // Presses in quick succession are ignored.
  await expect.poll(() => press('guard.state').then(colour)).toBe(green);
  // The house is armed only after a delay, so that everybody can leave.
  await step(() => holder.setValue('config.arm_del', 30));
  expect([...seen, colour()]).toEqual([red, grey, grey]);
});

test('the oldest controllers have no siren settings', async () => {
  await open(32769, {}, { system_info_dev: 0x31 });
  expect(texts('h2')).toEqual(['General settings', 'Security', 'Security sensors']);
});

test('the tile of a guard arms from any state but armed, and does nothing while its controller is offline', async () => {
  const { navigator, holder, commands, noticeTitles } = await open(32769, { flags: { security_active: 2 } });
  const Tiles = () => (
    <>
      <GuardTile holder={holder} />
      <GuardTile holder={holder} isCompact />
    </>
  );
  await step(() => void navigator.push(Tiles, {}));
  const button = 'guard.4101.toggle';
  const labels = () => texts(`[data-testid="${button}"]`);
  expect(labels()).toEqual(['Disarm', 'Arm']);
  // Only the status 0 means that the controller is offline.
  await step(() => holder.setValue('system_connection_status', null));
  await press(button);
  expect(labels()).toEqual(['Disarm', 'Disarm']);
  await step(() => holder.setValue('system_connection_status', 0));
  await press(button);
  expect(noticeTitles).toEqual(['The system of this object is offline']);
  expect(commands().map(([, , params]) => params)).toEqual([{ security_active: 1 }]);
});
