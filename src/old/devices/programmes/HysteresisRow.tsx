import { observer } from 'mobx-react-lite';
import type { Bound } from '../../../core/bound';
import { translate } from '../../../core/texts/translate';
import { NumberRow } from '../../../ui/rows/NumberRow';

const range = { min: 0.1, max: 10, step: 0.1, unit: '°' };

interface HysteresisRowProps {
  bound: Bound<number>;
  needsConnection?: boolean;
}

/** How far a temperature can be from its setpoint before the heater is switched. */
export const HysteresisRow = observer(function HysteresisRow({ bound, needsConnection }: HysteresisRowProps) {
  const title = translate('Histeresis');
  const help = { title, text: translate('hysteresis.about') };
  return (
    <NumberRow
      title={title}
      help={help}
      range={range}
      bound={bound}
      needsConnection={needsConnection}
      none=""
      id="programme.hysteresis"
    />
  );
});
