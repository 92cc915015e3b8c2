import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { askToRemove } from '../../../controls/old/askToRemove';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { showActions } from '../../../ui/dialogs/showActions';
import { EntryContext } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { sendOrder } from './changes';

interface Order {
  command: 'ust' | 'reboot' | 'drop_settings';
  title: string;
  question: string;
  action: string;
  isDestructive?: boolean;
  hint?: string;
}

const orders: Order[] = [
  {
    command: 'drop_settings',
    title: 'Reset to defaults',
    question: 'Reset to defaults?',
    action: 'Reset to defaults',
    isDestructive: true,
    hint: 'ResetSystemToDefaultsdHint',
  },
  { command: 'reboot', title: 'Reboot', question: 'Reboot system?', action: 'Reboot' },
  {
    command: 'ust',
    title: 'Add devices mode',
    question: 'Send "УСТ" pressing command to system?',
    action: 'Send',
    hint: 'AddDevicesMode_hint',
  },
];

/** Commands such as a reboot, each sent after a confirmation, and the controller's removal. */
export const OrdersSection = observer(function OrdersSection({ holder }: HolderProps) {
  const services = useServices();
  const { app, navigator } = services;
  const entry = useContext(EntryContext);
  const confirmOrder = async ({ command, question, action, isDestructive }: Order) => {
    const chosenAction = await showActions(navigator, {
      title: translate(question),
      actions: [{ id: 'controller.send', label: translate(action), isDestructive }],
      cancelLabel: translate('Cancel'),
    });
    if (chosenAction) await sendOrder(holder, app.notices, command);
  };
  const remove = async () => {
    if ((await askToRemove(services, holder)) && entry) navigator.close(entry);
  };
  return (
    <Section look="card">
      {orders.map((order) => (
        <Row
          key={order.command}
          title={translate(order.title)}
          isAction
          isDestructive={order.isDestructive}
          description={order.hint && translate(order.hint)}
          hidesChevron
          needsConnection
          onPress={() => void confirmOrder(order)}
          id={`controller.${order.command}`}
        />
      ))}
      <Row
        title={translate('Remove system')}
        isDestructive
        hidesChevron
        needsConnection
        onPress={() => void remove()}
        id="controller.remove"
      />
    </Section>
  );
});
