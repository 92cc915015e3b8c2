import type { Source, SourceMap, Text } from '../source';
import { text } from '../source';

/** A page of settings. Each group is shown as a card. */
export const section = (id: string, caption: Text, ...groups: (readonly SourceMap[])[]) => ({ id, caption, groups });

export const general = text('settings.general', 'Основные', 'General');
export const notifications = text('settings.notifications', 'Оповещения', 'Notifications');

/** The entry that renames an object. */
export const nameControl = {
  id: 'name',
  kind: 'text',
  path: 'name',
  caption: text('settings.name', 'Название', 'Name'),
  minLength: 1,
};

export const toggle = (id: string, path: string, caption: Text, more: SourceMap = {}) => ({
  id,
  kind: 'toggle',
  path,
  caption,
  ...more,
});

export type Limits = readonly [min: number, max: number, step: number];

const scaleOf = ([min, max, step]: Limits) => ({
  min,
  max,
  step,
  precision: step < 0.1 ? 2 : step < 1 ? 1 : undefined,
});

export const number = (
  id: string,
  path: string,
  caption: Text,
  unit: Source,
  limits: Limits,
  more: SourceMap = {},
) => ({
  id,
  kind: 'number',
  path,
  caption,
  unit,
  ...scaleOf(limits),
  ...more,
});

/** A select with its options in display order. The first one is the default. */
export const select = (
  id: string,
  path: string,
  caption: Text,
  options: readonly (readonly [value: number | string, label: Source])[],
  more: SourceMap = {},
) => ({
  id,
  kind: 'select',
  path,
  caption,
  fallback: options[0]![0],
  options: options.map(([value, label]) => ({ value, label })),
  ...more,
});

const lowerLimit = text('settings.list.lowerThreshold', 'Нижняя граница', 'Lower limit');
const upperLimit = text('settings.list.upperThreshold', 'Верхняя граница', 'Upper limit');

/** The limits outside of which an object raises an alarm. */
export const alarmLimits = (unit: Source, limits: Limits) =>
  section('notifications', notifications, [
    {
      id: 'alarm-limits',
      kind: 'range',
      caption: text('settings.alarmLimits', 'Границы нормы', 'Normal range'),
      description: text(
        'settings.alarmLimitsHint',
        'За пределами этих значений объект переходит в тревогу',
        'Outside these values the object goes into alarm',
      ),
      unit,
      ...scaleOf(limits),
      handles: {
        min: { path: 'settings.notifications.min', caption: lowerLimit },
        max: { path: 'settings.notifications.max', caption: upperLimit },
      },
    },
  ]);
