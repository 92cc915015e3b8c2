import { bind, type Bound } from '../../../core/bound';
import type { JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { isKind } from '../../../core/model/old/kinds';
import { type ColourKey, configColour, sensorColour, toConfigColour } from '../../../core/model/old/stateColours';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';

/** Binds the colour, "#rrggbb", of one of a sensor's two states. Commands always contain both colours. */
export function bindStateColour(holder: ObjectHolder, key: ColourKey): Bound<string> {
  const isMeasuringBlock = isKind(holder.record, 'measuringBlock');
  const readColour = (of: ColourKey) => (isMeasuringBlock ? configColour : sensorColour)(holder.record, of);
  const path = isMeasuringBlock ? 'config.colors' : 'lk_settings.state_color';
  const colourParams = (): JsonMap => {
    const [brk, cnx] = [readColour('brk'), readColour('cnx')];
    return isMeasuringBlock
      ? { sensor_brk_cnx_colors: { cnx_na_rgb: cnx, brk_na_rgb: brk } }
      : { state_color: { brk, cnx } };
  };
  return bind(
    () => readColour(key),
    (colour) => {
      const bothColours = {
        ...readJsonPath([], holder.valueAt(path), 'map'),
        [key]: isMeasuringBlock ? toConfigColour(colour) : colour,
      };
      void holder.changeWhole(path, bothColours, 'send_parameters_to_3x_sensor', colourParams);
    },
  );
}
