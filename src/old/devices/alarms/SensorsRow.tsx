import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { sensorsOf } from './alarmProgramme';

const SensorsPage = lazy(() => import('./SensorsPage'));

/** Shows how many sensors a programme watches, and opens their list. */
export const SensorsRow = observer(function SensorsRow({ holder }: HolderProps) {
  const navigator = useNavigator();
  return (
    <Row
      title={translate('Sensors')}
      value={String(sensorsOf(holder).length)}
      needsConnection
      onPress={() => void navigator.push(SensorsPage, { holder })}
      id="alarm.sensors"
    />
  );
});
