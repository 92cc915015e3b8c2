import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { HeatAdapter } from '../heatAdapter/HeatAdapter';

/** An adapter that controls a heat source by a voltage, set in percent, and measures the power that it uses. */
export default observer(function VoltageAdapter({ holder }: HolderProps) {
  const setpoint = {
    title: translate('Задание'),
    text: translate('Задание управляемого выхода в процентах от диапазона значений.'),
  };
  return <HeatAdapter holder={holder} units={{ output: '%', input: translate('Вт') }} setpointHelp={setpoint} />;
});
