import { observer } from 'mobx-react-lite';
import { RoundAction } from '../../../controls/RoundAction';
import { runCommand } from '../../../controls/runCommand';
import { objectStatus } from '../../../core/catalog/binding/status';
import { catalogIfLoaded, type TypeView } from '../../../core/catalog/catalog';
import { textForm } from '../../../core/catalog/members';
import { isJsonMap, type Json } from '../../../core/json/json';
import { logLine } from '../../../core/log/logLine';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { useApp } from '../../../ui/appContext';

interface Actions {
  /** The command by which a camera takes a photo. */
  photoCommand?: number;
  /** Ends a programme's reaction, while the value at `path` is `equals`. */
  reset?: { command: number; path: string; equals: string };
}

const actions: TypeView<Actions> = {
  empty: {},
  build: ({ shot, reset }, { code }) => ({
    photoCommand: isJsonMap(shot) && typeof shot.command === 'number' ? shot.command : undefined,
    reset: readReset(reset, code),
  }),
};

/** Reads the reset action. An invalid one is only logged, so that the page still works. */
function readReset(reset: Json | undefined, type: number): Actions['reset'] {
  const { command, when } = isJsonMap(reset) ? reset : {};
  if (reset == null || (isJsonMap(reset) && when == null)) return undefined;
  if (typeof command === 'number' && isJsonMap(when))
    return { command: Math.trunc(command), path: textForm(when.path), equals: textForm(when.equals) };
  logLine(`Catalog type ${type}: "reset" is not a command with a condition`);
  return undefined;
}

/** Buttons to take a photo, or to end a programme's reaction. */
export const ObjectActions = observer(function ObjectActions({ object }: { object: CloudObject }) {
  const { photoCommand, reset } = catalogIfLoaded()?.view(object.type, actions) ?? {};
  const { name, code } = objectStatus(object);
  const hasReaction = reset && textForm(object.valueAt(reset.path)) === reset.equals;
  return (
    <>
      {photoCommand !== undefined && (
        <CommandButton
          object={object}
          command={photoCommand}
          pendingKey="camera.shot"
          isPossible={name !== 'noConnection' && name !== 'cameraBusy'}
          icon="qci-photo-camera"
          label={catalogText('app.cameraShoot')}
          id="object.shot"
        />
      )}
      {hasReaction && (
        <CommandButton
          object={object}
          command={reset.command}
          pendingKey="reaction.reset"
          isPossible={code !== 0}
          icon="qelvo-icon-rotate"
          label={catalogText('app.reactionReset')}
          id="object.reaction.reset"
        />
      )}
    </>
  );
});

interface CommandButtonProps {
  object: CloudObject;
  command: number;
  /** Names the command while it is pending. */
  pendingKey: string;
  isPossible: boolean;
  icon: string;
  label: string;
  id: string;
}

const CommandButton = observer(function CommandButton(props: CommandButtonProps) {
  const { object, command, pendingKey, isPossible, icon, label, id } = props;
  const { notices } = useApp();
  return (
    <RoundAction
      icon={icon}
      label={label}
      isSelected
      isBusy={object.isPathPending(pendingKey)}
      isDisabled={!object.isControllable || !isPossible}
      onPress={() => void runCommand(object, notices, command, pendingKey)}
      id={id}
    />
  );
});
