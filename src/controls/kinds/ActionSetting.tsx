import { observer } from 'mobx-react-lite';
import { use } from 'react';
import { SystemCommands } from '../../core/objects/systemCommand';
import { translate } from '../../core/texts/translate';
import { HubContext, useApp } from '../../ui/appContext';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { connectWifi } from '../wifi/connectWifi';
import type { KindProps } from './kind';

/** Starts an action instead of editing a value. */
export default observer(function ActionSetting({ object, control, title, isDisabled, whyNot }: KindProps<'action'>) {
  const app = useApp();
  const hub = use(HubContext);
  const navigator = useNavigator();
  const start = () => {
    if (control.action === 'connect-wifi' && hub) {
      const { access, newCabinet } = app;
      const { streams, live } = hub;
      const systemCommands = new SystemCommands({ access, newCabinet, live });
      return connectWifi(navigator, app, { streams, systemCommands, newCabinet }, object.id);
    }
    app.notices.show({
      title: translate('Action "{}" is not available in the app yet.', control.action),
      tone: 'neutral',
    });
  };
  return <Row title={control.button || title} isDisabled={isDisabled} whyNot={whyNot} onPress={() => void start()} />;
});
