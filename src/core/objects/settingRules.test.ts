import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { CloudObject } from './cloudObject';
import { checkTexts, settingLock } from './settingRules';

const setpoint = 'settings.coolant.setpoint';
const bypass = 'settings.global.bypass';
const byLink = { links: { 9: null, 12: { blocked: true } } };
const withBypass = { settings: { global: { bypass: true } } };

test.each<[string, JsonMap, string, ReturnType<typeof settingLock>]>([
  ['a programme holds a mixer', { type: 0x101a001, blocked: true }, setpoint, 'programme'],
  ['but not its mode', { type: 0x101a001, blocked: true }, 'settings.coolant.mode', undefined],
  ['by a link', { type: 0x101c001, ...byLink }, 'settings.control.setpoint', 'programme'],
  ['a free mixer', { type: 0x101a001, links: { 12: { blocked: false } } }, setpoint, undefined],
  ['a boiler on bypass', { type: 0x1024001, ...withBypass }, 'settings.air.setpoint', 'bypass'],
  ['even while a programme holds it', { type: 0x1024001, blocked: true, ...withBypass }, setpoint, 'bypass'],
  ['which can be ended', { type: 0x1024001, ...withBypass }, bypass, undefined],
  ['unless a programme holds it', { type: 0x1024001, blocked: true, ...withBypass }, bypass, 'programme'],
  ['another device', { type: 0x1014001, blocked: true, ...withBypass }, setpoint, undefined],
  ['a programme itself', { type: 0x201a001, blocked: true }, setpoint, undefined],
])('locked settings: %s', (_, json, path, lock) => {
  expect(settingLock(new CloudObject(json), path)).toBe(lock);
});

test.each<[number, JsonMap, string | undefined]>([
  [0x1013001, { name: 'я'.repeat(20) }, undefined],
  [0x1014001, { name: 'я'.repeat(20) }, 'name exceeds 32 UTF-8 bytes'],
  [0x2013001, { name: 'я'.repeat(20) }, 'name exceeds 32 UTF-8 bytes'],
  [0x1014001, { customization: { unit: 'u'.repeat(17) } }, 'customization.unit exceeds 16 UTF-8 bytes'],
  [0x1014001, { customization: { name: { 7: 'n'.repeat(33) } } }, 'customization.name.7 exceeds 32 UTF-8 bytes'],
  [0x1001006, { settings: { users: { 4: { name: 'я'.repeat(30) } } } }, 'settings.users.4.name exceeds 32 UTF-8 bytes'],
  [0x1001006, { settings: { users: { 4: { phone: 'я'.repeat(30) } } } }, undefined],
])('texts for type %i: %j', (type, data, refusal) => {
  expect(refusalOf(() => checkTexts(data, type))).toBe(refusal);
});

function refusalOf(check: () => void): unknown {
  try {
    return check();
  } catch (error) {
    return (error as Error).message;
  }
}
