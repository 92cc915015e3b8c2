import type { Bound } from '../../bound';
import { bindDevice } from './deviceSetting';
import type { ObjectHolder } from './objectHolder';

/** Binds whether a LoRa adapter runs its radio network. */
export const bindRadioNetwork = (adapter: ObjectHolder): Bound<boolean> =>
  bindDevice(adapter, { at: 'config.radio_network', type: 'boolean', command: 'set_lora_adapter' });
