import { needsConfirmation, serviceKey, canRunService } from '../../core/catalog/binding/service';
import type { ServiceAction } from '../../core/catalog/serviceActions';
import type { Notices } from '../../core/notices';
import type { CloudObject } from '../../core/objects/cloudObject';
import { commandFailureText } from '../../core/objects/commandResults';
import { confirm } from '../../ui/frames/confirm';
import type { Services } from '../../ui/services';
import { showFailure } from '../showFailure';
import { missingActionText, sendService } from './sendService';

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
    else await sendOrTell(notices, object, action);
  } catch (failure) {
    showFailure(notices, failure);
  }
}

/** Sends the command of an action, or tells the user that the app doesn't have the action yet. */
async function sendOrTell(notices: Notices, object: CloudObject, action: ServiceAction): Promise<void> {
  if (action.command === undefined) notices.show({ title: missingActionText(action), tone: 'neutral' });
  else await sendService(object, action);
}

async function askToRun({ app, navigator }: Services, object: CloudObject, action: ServiceAction): Promise<void> {
  const { caption, description, button, isDangerous } = action;
  await confirm(navigator, {
    caption,
    title: caption,
    message: description,
    confirmText: button,
    isDestructive: isDangerous,
    run: () => sendOrTell(app.notices, object, action),
    errorText: commandFailureText,
  });
}
