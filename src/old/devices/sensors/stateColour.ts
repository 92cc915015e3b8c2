import { bind, type Bound } from '../../../core/bound';
import { isKind } from '../../../core/model/kinds';
import { type ColourKey, configColour, sensorColour, toConfigColour } from '../../../core/model/stateColours';
import type { ObjectHolder } from '../../../core/objects/objectHolder';

/** The colour, "#rrggbb", of one of a sensor's two states. The controller always gets both. */
export function bindStateColour(holder: ObjectHolder, key: ColourKey): Bound<string> {
  const isInput = isKind(holder.record, 'measuringBlock');
  const read = (of: ColourKey) => (isInput ? configColour : sensorColour)(holder.record, of);
  return bind(
    () => read(key),
    (colour) => {
      const { brk, cnx }: Record<ColourKey, string> = { brk: read('brk'), cnx: read('cnx'), [key]: colour };
      const [path, stored, params] = isInput
        ? ['config.colors', toConfigColour(colour), { sensor_brk_cnx_colors: { cnx_na_rgb: cnx, brk_na_rgb: brk } }]
        : ['lk_settings.state_color', colour, { state_color: { brk, cnx } }];
      void holder.change({ [`${path}.${key}`]: stored }, 'send_parameters_to_3x_sensor', params);
    },
  );
}
