import { type SourceMap, text } from '../source';

export const celsius = text('units.celsius', '°C', '°C');
export const percent = text('units.percent', '%', '%');

/** The row that renames an object. */
export const nameControl = {
  id: 'name',
  kind: 'text',
  path: 'name',
  caption: text('settings.name', 'Название', 'Name'),
  minLength: 1,
};

/** A section with a single card of rows. */
export const section = (id: string, caption: SourceMap[string], ...groups: (readonly SourceMap[])[]) => ({
  id,
  caption,
  groups,
});

export const general = text('settings.general', 'Основные', 'General');

/** Below and above these values the object raises an alarm. */
export const alarmRange = (unit: SourceMap[string], min: number, max: number, step: number, precision: number) => ({
  id: 'alarm-range',
  kind: 'range',
  caption: text('settings.alarmRange', 'Границы тревоги', 'Alarm limits'),
  description: text(
    'settings.alarmRangeHint',
    'За пределами этих значений придёт оповещение',
    'You are notified when the value leaves these limits',
  ),
  unit,
  min,
  max,
  step,
  precision,
  handles: {
    min: { path: 'settings.notifications.min', caption: text('settings.alarmMin', 'Ниже', 'Below') },
    max: { path: 'settings.notifications.max', caption: text('settings.alarmMax', 'Выше', 'Above') },
  },
});
