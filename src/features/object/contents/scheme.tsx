import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useHub } from '../../../ui/appContext';
import { useHolder } from '../../../ui/navigation/page';
import { Skeleton } from '../../../ui/states/Skeleton';
import type { TabProps } from '../contents';
import { HydraulicScheme } from './scheme/HydraulicScheme';
import { OpenCircuits } from './scheme/openCircuits';

/** The heat requests between the circuits and boilers of a heating programme. */
export default observer(function Scheme({ object }: TabProps) {
  const { objects, userSettings } = useHub();
  const circuits = useHolder(() => new OpenCircuits(object, objects));
  // The look may have been changed on another device.
  useEffect(() => void userSettings.load(), [userSettings]);
  if (!object.areSettingsLoaded) return <Skeleton kind="settings" rows={4} />;
  return <HydraulicScheme circuits={circuits} />;
});
