import { text } from '../source';
import { celsius, section } from './common';

const modeLabel = (name: string, ru: string, en: string) => text(`global.objectMode.${name}`, ru, en);

/** The working modes of a heating circuit. */
export const workingMode = {
  path: 'dashboard.mode.global',
  payloadKey: 'mode',
  command: 34,
  options: [
    { value: 0, label: modeLabel('off', 'Выключен', 'Off') },
    { value: 1, label: modeLabel('economy', 'Эконом', 'Economy') },
    { value: 2, label: modeLabel('standard', 'Стандарт', 'Standard') },
    { value: 3, label: modeLabel('comfort', 'Комфорт', 'Comfort') },
    { value: 4, label: modeLabel('summer', 'Лето', 'Summer') },
    { value: 5, label: modeLabel('request', 'По запросу', 'On request') },
    { value: 6, label: modeLabel('schedule', 'Расписание', 'Schedule') },
  ],
};

const preset = (mode: string, ru: string, en: string) =>
  section(mode, modeLabel(mode, ru, en), [
    {
      id: `${mode}-setpoint`,
      kind: 'number',
      path: `settings.${mode}.setpoint.value`,
      caption: text('settings.setpoint', 'Целевая температура', 'Target temperature'),
      unit: celsius,
      min: 5,
      max: 80,
      step: 0.5,
      precision: 1,
    },
  ]);

/** A section for each mode with a temperature of its own. */
export const presets = [
  preset('economy', 'Эконом', 'Economy'),
  preset('standard', 'Стандарт', 'Standard'),
  preset('comfort', 'Комфорт', 'Comfort'),
];
