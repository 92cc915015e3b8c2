import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../controls/showRecord';
import { translate } from '../../core/texts/translate';
import { DeviceState, reportedNumber } from '../parts/DeviceState';
import type { HeatAdapterProps } from './HeatAdapter';

type AdapterStateProps = HolderProps & Pick<HeatAdapterProps, 'units'>;

/** The signals of the adapter as they are now, and whether anything is wrong. */
export const AdapterState = observer(function AdapterState({ holder, units }: AdapterStateProps) {
  const signals = [
    { label: `${translate('Выход')}, ${units.output}`, value: reportedNumber(holder.record, 'output') },
    { label: `${translate('Вход')}, ${units.input}`, value: reportedNumber(holder.record, 'input') },
  ];
  return <DeviceState holder={holder} values={signals} />;
});
