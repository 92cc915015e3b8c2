import { observer } from 'mobx-react-lite';
import { needsConfirmation, serviceKey, canRunService } from '../../core/catalog/binding/service';
import type { ServiceAction } from '../../core/catalog/serviceActions';
import type { CloudObject } from '../../core/objects/cloudObject';
import { Button } from '../../ui/basics/Button';
import { Description } from '../../ui/fields/Description';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { Row } from '../../ui/rows/Row';
import { useServices } from '../../ui/services';
import { SoftwareRow } from '../software/SoftwareRow';
import { runService } from './runService';

interface ActionRowProps {
  object: CloudObject;
  action: ServiceAction;
  /** Replaces the action's own flow. */
  onRun?: () => void;
}

/**
 * An action with a confirmation starts on a tap on its row; any other needs its button, so that no stray tap starts it.
 */
export const ActionRow = observer(function ActionRow({ object, action, onRun }: ActionRowProps) {
  const services = useServices();
  const { id, caption, description, button, isDangerous } = action;
  const key = serviceKey(action);
  const isPending = object.isPathPending(key);
  const isDisabled = isPending || !canRunService(object);
  const start = onRun ?? (() => void runService(services, object, action));
  const isUpdate = id === 'update-firmware' || id === 'update-system';
  const content = {
    title: caption,
    isDestructive: isDangerous,
    description: description && <Description text={description} />,
  };
  return (
    <CommandOutline isBusy={isPending} hasFailed={object.hasPathFailed(key)}>
      {isUpdate ? (
        <SoftwareRow object={object} title={caption} onPress={isDisabled ? undefined : start} id={key} />
      ) : needsConfirmation(action) ? (
        <Row {...content} isDisabled={isDisabled} onPress={start} id={key} />
      ) : (
        <Row {...content} trailing={<Button label={button} isDisabled={isDisabled} onPress={start} id={key} />} />
      )}
    </CommandOutline>
  );
});
