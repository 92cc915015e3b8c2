import { translate } from '../../../core/texts/translate';
import { showActions } from '../../../ui/dialogs/showActions';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';

interface RemoveRowProps {
  question: string;
  onRemove: () => void;
  id: string;
}

/** Removes a script or a rule after a confirmation. Its page then closes by itself. */
export function RemoveRow({ question, onRemove, id }: RemoveRowProps) {
  const navigator = useNavigator();
  const confirmRemoval = async () => {
    const actions = [{ id: 'remove', label: translate('Remove'), isDestructive: true }];
    if (await showActions(navigator, { title: question, actions, cancelLabel: translate('Cancel') })) onRemove();
  };
  return (
    <Section look="card">
      <Row title={translate('Remove')} isDestructive hidesChevron onPress={() => void confirmRemoval()} id={id} />
    </Section>
  );
}
