import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { refusalText } from '../../../core/api/showRefusal';
import { translate } from '../../../core/texts/translate';
import { confirm } from '../../../ui/frames/confirm';
import { Row } from '../../../ui/rows/Row';
import { useServices } from '../../../ui/services';

/** Resets the scale and the unit of a current sensor to the factory settings. */
export const ResetRow = observer(function ResetRow({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { notices, oldCabinet } = app;
  const title = translate('По умолчанию');
  const resetScale = async () => {
    const isDone = await confirm(navigator, {
      title,
      message: translate('sensor.reset'),
      confirmText: translate('Reset'),
      id: 'device.reset',
      run: async () => {
        const params = { id_object: holder.id };
        await oldCabinet.legacyRequest('task/set_default_unit_current_sensor_3x', { params, quiet: true });
      },
      errorText: refusalText,
    });
    if (!isDone) return;
    notices.show({ title: translate('Command sended'), tone: 'success' });
    await holder.reload().catch(() => undefined);
  };
  return <Row title={title} onPress={() => void resetScale()} hidesChevron needsConnection id="device.reset" />;
});
