import { expect, test } from 'vitest';
import type { ValueControl } from '../core/catalog/binding/controlBinding';
import { openTestObject } from '../core/catalog/binding/testObject';
import { catalogIfLoaded } from '../core/catalog/catalog';
import { tileControls } from '../core/catalog/controls';
import type { JsonMap } from '../core/json/json';
import { setTexts } from '../core/texts/translate';
import { mayCommand } from './commands';

const config = { switch: { onStatuses: [5], lockedStatuses: [9], payloadKey: 'state', command: 1 } };

function start(json: JsonMap = {}) {
  setTexts('en', {});
  const home = openTestObject(config, json);
  const control = catalogIfLoaded()!.view(home.object.type, tileControls)[0] as ValueControl;
  return { ...home, control };
}

test.each<[string, JsonMap, string | undefined]>([
  ['no obstacle', {}, undefined],
  ['a device out of reach', { state: { status: 0 }, blocked: true }, 'No connection to the device'],
  ['a programme in control', { blocked: true, state: {} }, 'app.lockedByProgram'],
  ['an unknown state', { state: {} }, 'Device state is unknown'],
  ['a state that locks the switch', { state: { status: 9 } }, 'Command is unavailable in the current device state'],
])('with %s a command is allowed, or refused with a reason', (_, json, title) => {
  const { object, notices, control } = start(json);
  expect(mayCommand(object, notices, { control })).toBe(title === undefined);
  expect(notices.current?.title).toBe(title);
});

test('a command is refused while the previous one is pending, or without a connection', async () => {
  const { object, notices, control, store, finish } = start();
  const may = () => {
    notices.hide();
    return [mayCommand(object, notices, { control }), mayCommand(object, notices, { key: 'reset' })];
  };
  expect(mayCommand(object, notices, { isAllowed: false })).toBe(false);
  await object.sendObjectCommand(1, { state: true }, new Set(['state']));
  expect([may(), notices.current?.title]).toEqual([[false, true], 'Wait for the previous command to finish']);
  finish(1);
  expect(may()).toEqual([true, true]);
  store.closeObject(object);
  expect([may(), notices.current?.title]).toEqual([[false, false], 'No connection to the server']);
});
