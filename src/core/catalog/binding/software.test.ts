import { expect, test } from 'vitest';
import type { Json } from '../../json/json';
import { softwareState } from './software';

const offer = (version: Json, description: Json = null) => ({ update: { version, description } });

test.each<[string, Json, unknown]>([
  ['a newer version', { software: '1.4.2', ...offer('1.4.3') }, { version: '1.4.3', description: '' }],
  ['the same, called beta', { software: '1.4.2', ...offer('1.4.2 (beta)') }, 'actual'],
  ['the same in other letters', { software: 'ABC 2', ...offer('abc 2') }, 'actual'],
  ['versions behind the name', { software: 'Board v1.2', ...offer('Board v1.3') }, 'actual'],
  ['nothing installed', offer('2', ' Quieter '), { version: '2', description: 'Quieter' }],
  ['an installed name without words', { software: '( )', ...offer('2') }, { version: '2', description: '' }],
  ['an update wins', { actual: true, software: '1', ...offer('2') }, { version: '2', description: '' }],
  ['a blank version', { actual: true, ...offer(' ') }, 'actual'],
  ['a blank version alone', offer(' '), undefined],
  ['an update that is a list', { update: ['2'] }, undefined],
  ['a text in its place', 'main', undefined],
])('reads %s', (_, main, state) => expect(softwareState({ versions: { main } })).toEqual(state));
