import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { serviceActionsOf, serviceKey, serviceKeys, canRunService } from '../../../core/catalog/binding/service';
import { needsUpdate, objectStatus } from '../../../core/catalog/binding/status';
import type { ServiceAction } from '../../../core/catalog/serviceActions';
import { isFirstController } from '../../../core/model/typeCode';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { resultNotice } from '../../../core/objects/commandResults';
import { catalogText } from '../../../core/texts/catalogTexts';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { ProgressCard } from '../../../ui/states/ProgressCard';
import type { CommandTask, Outcome } from '../commandProgress/commandProgress';
import { ProgressStep } from '../commandProgress/ProgressStep';
import styles from './UpdateCard.module.css';

interface UpdateCardProps {
  object: CloudObject;
  /** Whether it is part of another card. */
  isEmbedded?: boolean;
}

/** Updates a controller that needs a newer version to work. */
export const UpdateCard = observer(function UpdateCard({ object, isEmbedded = false }: UpdateCardProps) {
  const action = needsUpdate(object) ? updateOf(object) : undefined;
  if (!action) return null;
  return (
    <section className={styles.card} data-embedded={isEmbedded || undefined}>
      <h2>{objectStatus(object).label}</h2>
      <Update object={object} action={action} />
    </section>
  );
});

/** The action that updates all devices too, if possible. The first model can't be updated alone. */
function updateOf(object: CloudObject): ServiceAction | undefined {
  const actions = serviceActionsOf(object, true);
  const actionNamed = (wanted: string) => actions.find(({ id }) => id === wanted);
  return actionNamed('update-system') ?? (isFirstController(object.type) ? undefined : actionNamed('update-firmware'));
}

/** The update's progress, or a button that starts it, with the reason why the last attempt failed. */
const Update = observer(function Update({ object, action }: { object: CloudObject; action: ServiceAction }) {
  const [isSent, setSent] = useState(false);
  const [refusal, setRefusal] = useState<string>();
  const isRunning = object.isPathPending(serviceKey(action));
  // The update runs after all: only the response was lost.
  if (isRunning && refusal) setRefusal(undefined);

  const showOutcome = ({ isDone, text }: Outcome) => {
    // After a success the card disappears with the controller's new state. An unknown result may be a failure.
    if (isDone && text) return;
    setRefusal(text);
    setSent(false);
  };
  const id = 'system-update.progress';
  if (isSent)
    return (
      <div className={styles.progress}>
        <ProgressStep task={updateTask(object, action)} onEnd={showOutcome} id={id} />
      </div>
    );
  if (isRunning)
    return (
      <div className={styles.progress}>
        <ProgressCard
          title={catalogText('app.systemUpdating')}
          status={catalogText('app.systemUpdatingHint')}
          id={id}
        />
      </div>
    );
  return (
    <>
      <Button
        label={translate('Update firmware')}
        isDisabled={!canRunService(object) || action.command === undefined}
        onPress={() => setSent(true)}
        id="system-update.install"
      />
      {refusal && (
        <p className={styles.error} role="alert">
          {refusal}
        </p>
      )}
    </>
  );
});

function updateTask(object: CloudObject, action: ServiceAction): CommandTask {
  const { command, payload } = action;
  const key = serviceKey(action);
  const refusal = (code?: number) =>
    (code !== undefined && resultNotice(command, '', { code })?.title) || translate('software.noAnswer');
  const title = catalogText('app.systemUpdating');
  return {
    title,
    stage: () => ({ title, text: catalogText('app.systemUpdatingHint') }),
    object,
    send: async () => ({
      id: await object.sendObjectCommand(command!, payload, new Set(serviceKeys(action))),
      doneText: title,
      failureText: refusal,
    }),
    isRunning: () => object.isPathPending(key),
    hasFailed: () => object.hasPathFailed(key),
  };
}
