import { observable, runInAction } from 'mobx';

/** What a clock shows, without a time zone. Months count from 1. */
export interface WallTime {
  readonly year: number;
  readonly month: number;
  readonly day: number;
  readonly hour: number;
  readonly minute: number;
  readonly second: number;
}

const chosenZone = observable.box<number | undefined>();

/** Hours from UTC that the user chose, or undefined for the device's zone. Only `app/appearance` calls it. */
export function setTimezone(hours: number | undefined): void {
  runInAction(() => chosenZone.set(hours));
}

/** Milliseconds from UTC to the clock shown. Always today's offset, also for dates across a daylight saving change. */
export function displayOffset(): number {
  const hours = chosenZone.get();
  return hours === undefined ? -new Date().getTimezoneOffset() * 60_000 : hours * 3_600_000;
}

/** Converts an instant to the wall clock of the chosen time zone. */
export function toDisplayTime(instant: Date): WallTime {
  const shifted = new Date(instant.getTime() + displayOffset());
  return {
    year: shifted.getUTCFullYear(),
    month: shifted.getUTCMonth() + 1,
    day: shifted.getUTCDate(),
    hour: shifted.getUTCHours(),
    minute: shifted.getUTCMinutes(),
    second: shifted.getUTCSeconds(),
  };
}

export function fromDisplayTime({ year, month, day, hour, minute, second }: WallTime): Date {
  return new Date(Date.UTC(year, month - 1, day, hour, minute, second) - displayOffset());
}
