import { observer } from 'mobx-react-lite';
import { runService } from '../../../controls/service/runService';
import { SoftwareRow } from '../../../controls/software/SoftwareRow';
import { needsConfirmation, serviceActionsOf, serviceKey, takesService } from '../../../core/catalog/binding/service';
import type { ServiceAction } from '../../../core/catalog/settings';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { Button } from '../../../ui/basics/Button';
import { CommandOutline } from '../../../ui/motion/CommandOutline';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import type { TabProps } from '../contents';
import styles from './service.module.css';

/** What the user can have the object do: to restart, to update, to go. */
export default observer(function Service({ object }: TabProps) {
  const { settings } = useServices().app;
  return (
    <div className={styles.actions}>
      <Section look="card">
        {serviceActionsOf(object, settings.current.debugEnabled).map((action) => (
          <ActionRow key={action.id} object={object} action={action} />
        ))}
      </Section>
    </div>
  );
});

/** An action that asks first is a row to press; any other has a button, so that no stray tap starts it. */
export const ActionRow = observer(function ActionRow({
  object,
  action,
}: {
  object: CloudObject;
  action: ServiceAction;
}) {
  const services = useServices();
  const { id, caption, description, button, isDangerous } = action;
  const key = serviceKey(action);
  const isPending = object.isPathPending(key);
  const isDisabled = isPending || !takesService(object);
  const run = () => void runService(services, object, action);
  const isUpdate = id === 'update-firmware' || id === 'update-system';
  const content = { title: <span data-danger={isDangerous || undefined}>{caption}</span>, description };
  return (
    <CommandOutline isBusy={isPending} hasFailed={object.hasPathFailed(key)}>
      {isUpdate ? (
        <SoftwareRow object={object} title={caption} onPress={isDisabled ? undefined : run} id={key} />
      ) : needsConfirmation(action) ? (
        <Row {...content} isDisabled={isDisabled} onPress={run} id={key} />
      ) : (
        <Row
          {...content}
          trailing={<Button kind="pill" label={button} isDisabled={isDisabled} onPress={run} id={key} />}
        />
      )}
    </CommandOutline>
  );
});
