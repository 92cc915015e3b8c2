import { observer } from 'mobx-react-lite';
import { pickRecord } from '../../../controls/old/pickRecord';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { useNavigator } from '../../../ui/navigation/page';
import LinkedObjectsPage from '../parts/LinkedObjectsPage';
import { addSensors, removeSensor, sensorsOf } from './alarmProgramme';

/** The sensors that a programme watches. */
export default observer(function SensorsPage({ holder }: HolderProps) {
  const navigator = useNavigator();
  const title = translate('Sensors');
  const add = () =>
    pickRecord(navigator, {
      list: 'list_3x_sensor_not_in_program_objects',
      params: { id_program: holder.id },
      title,
      isMultiple: true,
      save: (sensors) => addSensors(holder, sensors),
    });
  return (
    <LinkedObjectsPage
      title={title}
      hint={translate('Свайп влево для удаления датчика')}
      items={() => sensorsOf(holder)}
      onAdd={() => void add()}
      onRemove={async (sensor) => void (await removeSensor(holder, sensor))}
      refresh={() => holder.reloadForUser()}
    />
  );
});
