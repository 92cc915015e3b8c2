import type { JsonMap } from '../src/core/json/json';
import { families, familyOf, states } from './codes';
import { dayOf, hourOf } from './curves';

/** A state that an object has from one hour of the day to another. Hours from 24 on are those of the next day. */
type Episode = readonly [state: number, from: number, to: number];

/** Stands for many changes within a minute. */
export const frequentChanges = -1;

const openings: readonly Episode[] = [
  [states.contactOpen, 7.6, 7.7],
  [states.contactOpen, 8.2, 8.25],
  [states.contactOpen, 13, 13.1],
  [states.contactOpen, 18.1, 18.3],
];
const switchings: readonly Episode[] = [
  [states.on, 6.5, 8.1],
  [states.off, 8.1, 17.6],
  [states.on, 17.6, 22.8],
  [states.off, 22.8, 30.5],
];
const cascadePauses: readonly Episode[] = [
  [states.waitsForRequest, 0.5, 5.5],
  [states.waitsForRequest, 13, 14.5],
];
const circuitStates: readonly Episode[] = [
  [states.economy, 0.1, 5.8],
  [states.stoppedForHotWater, 7.2, 7.8],
  [states.stoppedForHotWater, 20.8, 21.5],
];

/** How states differ from the usual one in the course of a day, by family. */
const episodesByFamily: Readonly<Record<number, readonly Episode[]>> = {
  // Each night a controller is offline for an hour, and all of its devices with it
  [families.system]: [[states.noConnection, 3, 4]],
  [families.door]: openings,
  [families.contact]: openings,
  [families.motion]: [
    [states.alarm, 7, 7.1],
    [frequentChanges, 7.5, 7.8],
    [states.alarm, 13, 13.1],
    [frequentChanges, 18.5, 18.8],
    [states.alarm, 21.5, 21.6],
  ],
  [families.relay]: switchings,
  [families.socket]: switchings,
  [families.valve]: [
    [states.valveOpen, 6, 6.5],
    [states.valveClosed, 6.5, 20],
    [states.valveOpen, 20, 20.5],
    [states.valveClosed, 20.5, 30],
  ],
  [families.mixer]: [[states.stopped, 1, 5.5]],
  [families.boiler]: [
    [states.idle, 0.5, 5.5],
    [states.heatsWater, 7.2, 7.8],
    [states.idle, 13, 14.5],
    [states.heatsWater, 20.8, 21.5],
  ],
  [families.multiHeating]: cascadePauses,
  [families.boilerCircuit]: cascadePauses,
  [families.hotWaterCircuit]: [
    [states.preparesHotWater, 7.5, 8.2],
    [states.preparesHotWater, 21, 22],
  ],
  [families.heating]: circuitStates,
  [families.mixingCircuit]: circuitStates,
  [families.directCircuit]: circuitStates,
};

/** Objects of other families are offline for some minutes, twice a day. */
const defaultEpisodes: readonly Episode[] = [
  [states.noConnection, 10.1, 10.3],
  [states.noConnection, 16.6, 16.7],
];

/** The state of an object by its daily schedule, or undefined for the usual one. Hours vary from day to day. */
export function scheduledState(object: JsonMap, time: number): number | undefined {
  const hour = hourOf(time);
  const shift = 0.4 * Math.sin(dayOf(time) * 7 + Number(object.id));
  const episodes = episodesByFamily[familyOf(object)] ?? defaultEpisodes;
  const episode = episodes.find(([, from, to]) =>
    [hour, hour + 24].some((one) => one >= from + shift && one < to + shift),
  );
  return episode?.[0];
}
