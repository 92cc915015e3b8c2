import { observer } from 'mobx-react-lite';
import type { Bound } from '../../../core/bound';
import { translate } from '../../../core/texts/translate';
import { EditedNumberRow } from '../parts/EditedNumberRow';

const range = { min: 0.1, max: 10, step: 0.1, unit: '°' };

interface HysteresisRowProps {
  bound: Bound<number>;
  needsConnection?: boolean;
}

/** How far a temperature can be from its setpoint before the heater is switched. */
export const HysteresisRow = observer(function HysteresisRow({ bound, needsConnection }: HysteresisRowProps) {
  return (
    <EditedNumberRow
      title={translate('Histeresis')}
      about={translate('hysteresis.about')}
      range={range}
      bound={bound}
      needsConnection={needsConnection}
      id="programme.hysteresis"
    />
  );
});
