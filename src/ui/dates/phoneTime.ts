import type { WallTime } from '../../core/texts/displayTime';

/** Converts an instant to the phone's own wall clock, whatever time zone the app shows. */
export const toPhoneTime = (instant: Date): WallTime => ({
  year: instant.getFullYear(),
  month: instant.getMonth() + 1,
  day: instant.getDate(),
  hour: instant.getHours(),
  minute: instant.getMinutes(),
  second: instant.getSeconds(),
});
