import type { JsonMap } from '../../src/core/json/json';
import { commandCodes, resultCodes } from '../codes';
import { addFile } from '../deviceFiles';
import type { Command, Furniture } from '../furniture';
import type { Home } from '../home';
import { gatePhotos } from '../media';
import { oldStates } from '../oldCodes';
import { radio, stateOf } from '../oldDevices';
import { oneOf } from '../oldEffects';
import type { OldHome } from '../oldHome';
import { cottage, house } from '../sampleIds';

const camera = 29_001;
const hour = 3600;
const exposureTime = 3000;

export function ann(home: Home) {
  home.put(camera, 0x1020001, 'Camera at the gate', house, { connection: { port: 10, address: 29, channel: 1 } });
  gatePhotos.forEach((photo, at) => addFile(home, 'photos', camera, `gate-${at + 1}.jpg`, photo, (30 - 9 * at) * hour));
}

export function otto(home: OldHome) {
  home.put(camera, 1409, 'Camera at the gate', cottage, {
    ...radio(29, 4),
    ...stateOf(oldStates.normal),
    'config.photos': ['gate-3.jpg', 'gate-2.jpg', 'gate-1.jpg'],
    'config.pf_size': 3,
    'config.pf_light': 0,
    'config.pf_effect': 0,
    'config.pf_mode': 2,
    'config.pf_brightness': 2,
    'config.pf_contrast': 2,
    'config.pf_saturation': 2,
  });
}

/** Takes a photo, which is in the cloud before the command ends. */
const takePhoto: Command = async (home, object) => {
  await new Promise((resolve) => setTimeout(resolve, exposureTime));
  const id = Number(object.id);
  const photoIndex = Math.floor(Date.now() / 1000) % gatePhotos.length;
  addFile(home, 'photos', id, `gate-${Date.now()}.jpg`, gatePhotos[photoIndex]!);
  return { code: resultCodes.done };
};

export const commands: Furniture['commands'] = { [commandCodes.takePhoto]: takePhoto };
export const payloads: Furniture['payloads'] = {
  [commandCodes.takePhoto]: (payload: JsonMap) => !Object.keys(payload).length,
};

const numbers = (count: number) => Array.from({ length: count }, (_, at) => at);
export const oldCommands: Furniture['oldCommands'] = {
  send_parameters_to_3x_camera: {
    pf_size: oneOf('config.pf_size', ...numbers(8)),
    pf_light: oneOf('config.pf_light', ...numbers(5)),
    pf_effect: oneOf('config.pf_effect', ...numbers(8)),
    pf_mode: oneOf('config.pf_mode', ...numbers(3)),
    pf_brightness: oneOf('config.pf_brightness', ...numbers(5)),
    pf_contrast: oneOf('config.pf_contrast', ...numbers(5)),
    pf_saturation: oneOf('config.pf_saturation', ...numbers(5)),
  },
};
