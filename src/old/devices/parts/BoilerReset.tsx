import { observer } from 'mobx-react-lite';
import { askToResetBoiler } from '../../../controls/old/askToResetBoiler';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';

interface BoilerResetProps {
  adapter: ObjectHolder;
  needsConnection?: boolean;
  id: string;
}

/** Resets the errors of a boiler, so that it starts again. */
export const BoilerReset = observer(function BoilerReset({ adapter, needsConnection, id }: BoilerResetProps) {
  const { app, navigator } = useServices();
  const resetErrors = async () => {
    const isSent = await askToResetBoiler(navigator, adapter);
    if (isSent) app.notices.show({ title: translate('Команда отправлена'), tone: 'success' });
  };
  return (
    <Section title={translate('Reset errors')} look="card" footer={translate('You can tr to reset boiler errors')}>
      <Row
        title={translate('Reset boiler errors')}
        isDestructive
        hidesChevron
        needsConnection={needsConnection}
        onPress={() => void resetErrors()}
        id={id}
      />
    </Section>
  );
});
