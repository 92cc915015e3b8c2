import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { translate } from '../../../core/texts/translate';
import { HeatAdapter } from '../heatAdapter/HeatAdapter';

/** Leads a heat source by a voltage, which is set in percent, and hears how much power it takes. */
export default observer(function VoltageAdapter({ holder }: HolderProps) {
  const setpoint = {
    title: translate('Задание'),
    text: translate('Задание управляемого выхода в процентах от диапазона значений.'),
  };
  return <HeatAdapter holder={holder} units={{ output: '%', input: translate('Вт') }} setpoint={setpoint} />;
});
