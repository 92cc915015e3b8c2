import { text } from '../source';
import { stateCodes } from '../states';
import { general, number, section, select } from './sections';
import { units } from './units';

/**
 * The switch of an on-off object.
 * @param onStatuses the states that mean "on", beginning with that which the switch leads to
 * @param lockedStatuses states in which the object can't be switched
 */
export const switchTo = (
  onStatuses: readonly number[],
  lockedStatuses: readonly number[] = [stateCodes.noConnection],
) => ({
  onStatuses,
  lockedStatuses,
  payloadKey: 'state',
  command: 23,
});

export const pulseSettings = [
  section('general', general, [
    select('mode', 'settings.global.mode', text('settings.list.controlType', 'Как включать', 'How it switches'), [
      [0, text('settings.controlSwitch', 'До выключения', 'Until switched off')],
      [1, text('settings.controlPulse', 'Импульсом', 'By a pulse')],
    ]),
    number(
      'duration',
      'settings.global.duration',
      text('settings.list.retentionDuration', 'Длительность импульса', 'Pulse length'),
      units.seconds,
      [1, 3600, 1],
      { fallback: 1, visibleWhen: { path: 'settings.global.mode', equals: 1 } },
    ),
  ]),
];
