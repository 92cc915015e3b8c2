import type { WidgetKind } from '../../../core/catalog/widgets';
import { face as boiler } from './faces/boiler';
import { face as buderus } from './faces/buderus';
import { face as circuit } from './faces/circuit';
import { face as energy } from './faces/energy';
import { face as mixer } from './faces/mixer';
import { face as multiCircuit } from './faces/multiCircuit';
import { face as sensor } from './faces/sensor';
import { face as system } from './faces/system';
import { mixerSensor, mixerSensorChart } from './presets';
import type { Face } from './tile';

const faces: Record<WidgetKind, Face> = {
  analog: sensor,
  boiler,
  buderus,
  circuit,
  discrete: sensor,
  energy,
  mixer,
  multiCircuit,
  pressure: sensor,
  program: sensor,
  relay: sensor,
  system,
};

/** The face for a kind of tile. Small mixers look like sensors. */
export const faceOf = (kind: WidgetKind, preset?: number): Face =>
  kind === 'mixer' && (preset === mixerSensor || preset === mixerSensorChart) ? sensor : faces[kind];
