import { readJsonPath } from '../../../core/json/read';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';

const airChannel = 1;

/** Whether a channel of a thermostat measures the air, and not the floor. */
export const isAirChannel = ({ json }: ObjectRecord) =>
  readJsonPath(['info', 'channel_index'], json, 'integer') === airChannel;
