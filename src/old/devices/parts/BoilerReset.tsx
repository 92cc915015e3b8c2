import { observer } from 'mobx-react-lite';
import { askToResetBoiler } from '../../../controls/old/askToResetBoiler';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';

interface BoilerResetProps {
  adapter: ObjectHolder;
  needsConnection?: boolean;
  id: string;
}

/** Resets the errors of a boiler, so that it starts again. */
export const BoilerReset = observer(function BoilerReset({ adapter, needsConnection, id }: BoilerResetProps) {
  const navigator = useNavigator();
  return (
    <Section title={translate('Reset errors')} look="card" footer={translate('You can tr to reset boiler errors')}>
      <Row
        title={translate('Reset boiler errors')}
        isDestructive
        hidesChevron
        needsConnection={needsConnection}
        onPress={() => void askToResetBoiler(navigator, adapter)}
        id={id}
      />
    </Section>
  );
});
