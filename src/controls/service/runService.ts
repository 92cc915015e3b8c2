import { needsConfirmation, serviceKey, canRunService } from '../../core/catalog/binding/service';
import type { ServiceAction } from '../../core/catalog/serviceActions';
import type { CloudObject } from '../../core/objects/cloudObject';
import { commandFailureText } from '../../core/objects/commandResults';
import { confirm } from '../../ui/frames/confirm';
import type { Services } from '../../ui/services';
import { showFailure } from '../showFailure';
import { sendService } from './sendService';

type Flow = (services: Services, object: CloudObject, action: ServiceAction) => Promise<void>;

// Each file in the folder has the flow of the action that it is named after.
const files = import.meta.glob<{ default: Flow }>(['./flows/*.{ts,tsx}', '!**/*.test.*']);
const flows = new Map(Object.entries(files).map(([path, load]) => [/([^/]+)\.tsx?$/.exec(path)![1]!, load]));

/** Runs a service action, unless it isn't allowed or is already pending. */
export async function runService(services: Services, object: CloudObject, action: ServiceAction): Promise<void> {
  if (!canRunService(object) || object.isPathPending(serviceKey(action))) return;
  const { notices } = services.app;
  const load = flows.get(action.id);
  try {
    if (load) await (await load()).default(services, object, action);
    else if (needsConfirmation(action)) await askToRun(services, object, action);
    else await sendService(object, action);
  } catch (failure) {
    showFailure(notices, failure);
  }
}

async function askToRun({ navigator }: Services, object: CloudObject, action: ServiceAction): Promise<void> {
  const { caption, description, button, isDangerous } = action;
  await confirm(navigator, {
    title: caption,
    message: description,
    confirmText: button,
    isDestructive: isDangerous,
    run: () => sendService(object, action),
    errorText: commandFailureText,
  });
}
