import { readJsonPath } from '../../../core/json/read';
import type { ObjectHolder } from '../../../core/objects/objectHolder';

const air = 1;

/** Whether a channel of a thermostat measures the air, and not the floor. */
export const isOfAir = ({ record }: ObjectHolder) =>
  readJsonPath(['info', 'channel_index'], record.json, 'integer') === air;
