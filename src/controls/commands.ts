import { bindControl, type ValueControl } from '../core/catalog/binding/controlBinding';
import { objectStatus } from '../core/catalog/binding/status';
import type { Notice, Notices } from '../core/notices';
import type { CloudObject } from '../core/objects/cloudObject';
import { catalogText } from '../core/texts/catalogTexts';
import { translate } from '../core/texts/translate';

export interface CommandTarget {
  /** The control that the command changes. */
  control?: ValueControl;
  /** The key of a command that changes no control. */
  key?: string;
  /** False when the view knows that the command makes no sense now. */
  isAllowed?: boolean;
}

/** Whether a command may be sent now. If not, shows the user why. */
export function mayCommand(object: CloudObject, notices: Notices, target: CommandTarget = {}): boolean {
  const obstacle = findObstacle(object, target);
  if (obstacle) notices.show(obstacle);
  return !obstacle;
}

/** The first reason against the command. */
function findObstacle(object: CloudObject, { control, key, isAllowed = true }: CommandTarget): Notice | undefined {
  const refusal = (title: string): Notice => ({ title, tone: 'error' });
  const status = objectStatus(object);
  const binding = control && bindControl(object, control);
  const isStatusSwitch = control?.kind === 'toggle' && control.onStatuses.length > 0;

  if (object.isSystemSyncing) return refusal(catalogText('app.systemSyncing'));
  if (!object.control) return refusal(translate('No connection to the server'));
  if (status.name === 'noConnection') return refusal(translate('No connection to the device'));
  if (binding?.isBusy || (key !== undefined && object.isPathPending(key)))
    return refusal(translate('Wait for the previous command to finish'));
  if (binding?.whyNot) return { title: binding.whyNot, tone: 'neutral' };
  if (isStatusSwitch && object.isBlocked) return { title: catalogText('app.lockedByProgram'), tone: 'neutral' };
  if (!status.code) return refusal(translate('Device state is unknown'));
  if (!isAllowed || binding?.isEnabled === false) return refusal(commandUnavailable());
  return undefined;
}

export const commandUnavailable = () => translate('Command is unavailable in the current device state');
