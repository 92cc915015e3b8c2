import { readJsonPath } from '../../core/json/read';
import type { ObjectHolder } from '../../core/objects/objectHolder';

const air = 1;

/** Whether a channel of a thermostat measures the air; else it measures the floor. */
export const isOfAir = ({ record }: ObjectHolder) =>
  readJsonPath(['info', 'channel_index'], record.json, 'integer') === air;

/** What the page of a thermostat shows: that of the air also has the floor, if it is measured. */
export const shownChannels = (thermostat: ObjectHolder): readonly ObjectHolder[] =>
  isOfAir(thermostat) ? thermostat.channels : [thermostat];
