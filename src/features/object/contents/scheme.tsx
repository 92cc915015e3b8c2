import { observer } from 'mobx-react-lite';
import { useHub } from '../../../ui/appContext';
import { useHolder } from '../../../ui/navigation/page';
import { Skeleton } from '../../../ui/states/Skeleton';
import type { TabProps } from '../contents';
import { HydraulicScheme } from './scheme/HydraulicScheme';
import { OpenCircuits } from './scheme/openCircuits';

/** How the circuits of a heating system ask its boilers for heat. */
export default observer(function Scheme({ object }: TabProps) {
  const { objects } = useHub();
  const circuits = useHolder(() => new OpenCircuits(object, objects));
  if (!object.areSettingsLoaded) return <Skeleton kind="settings" rows={4} />;
  return <HydraulicScheme circuits={circuits} />;
});
