import { observer } from 'mobx-react-lite';
import { ActionRow } from '../../../controls/service/ActionRow';
import { serviceActionsOf } from '../../../core/catalog/binding/service';
import { useApp } from '../../../ui/appContext';
import { Section } from '../../../ui/rows/Section';
import type { TabProps } from '../contents';

/** Actions such as an object's restart, update and removal. */
export default observer(function Service({ object }: TabProps) {
  const { settings } = useApp();
  return (
    <Section look="card">
      {serviceActionsOf(object, settings.current.debugEnabled).map((action) => (
        <ActionRow key={action.id} object={object} action={action} />
      ))}
    </Section>
  );
});
