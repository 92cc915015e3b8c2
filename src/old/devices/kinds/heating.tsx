import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { programmeVariant } from '../../../core/model/old/heatingProgramme';
import { ClassicProgramme } from '../programmes/ClassicProgramme';
import { GlobalControl } from '../programmes/GlobalControl';
import { ThermostatProgramme } from '../programmes/ThermostatProgramme';

/** A heating programme. Circuits have a view of their own. */
export default observer(function Heating({ holder }: HolderProps) {
  const variant = programmeVariant(holder.record);
  if (variant === 'classic') return <ClassicProgramme holder={holder} />;
  return variant === 'global' ? <GlobalControl holder={holder} /> : <ThermostatProgramme holder={holder} />;
});
