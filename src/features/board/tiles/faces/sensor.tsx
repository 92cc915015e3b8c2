import { observer } from 'mobx-react-lite';
import { mayCommand } from '../../../../controls/commands';
import { powerControl } from '../../../../controls/PowerSwitch';
import { runCommand } from '../../../../controls/runCommand';
import { bindControl } from '../../../../core/catalog/binding/controlBinding';
import { objectReading, objectStatus, objectUnit, readingText } from '../../../../core/catalog/binding/status';
import { currentCatalog, type TypeView } from '../../../../core/catalog/catalog';
import type { ToggleControl } from '../../../../core/catalog/controls';
import { mapIn, mapsIn, textFormIn } from '../../../../core/catalog/members';
import { presentation } from '../../../../core/catalog/statuses';
import type { Json } from '../../../../core/json/json';
import { readJsonPath } from '../../../../core/json/read';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { useApp } from '../../../../ui/appContext';
import { controlScale, useTileTextScale } from '../look';
import type { Face, TileView } from '../tile';
import { TileAction } from '../TileAction';
import { FaceRow, StatusFrame, ValueBlock } from '../values';
import styles from './sensor.module.css';

/** What the tiles of a type offer besides the switch. */
interface TileActions {
  /** The command that takes a picture. */
  photoCommand?: number;
  /** The command that ends an alarm, offered while `path` has the value `equals`. */
  reset?: { command: number; path: string; equals: Json | undefined };
  /** The name of the reading. */
  caption: string;
}

const tileActions: TypeView<TileActions> = {
  empty: { caption: '' },
  // The catalog's validation doesn't cover these commands. An invalid one counts as missing.
  build: (config, { text }) => {
    const command = readJsonPath(['reset', 'command'], config, 'number');
    const when = readJsonPath(['reset', 'when'], config, 'map');
    const [panel] = mapsIn(mapIn(config, 'graph') ?? {}, 'panels');
    return {
      photoCommand: readJsonPath(['shot', 'command'], config, 'number'),
      reset:
        command === undefined
          ? undefined
          : { command, path: textFormIn(when ?? {}, 'path') ?? '', equals: when?.equals },
      caption: text((panel && textFormIn(panel, 'caption')) ?? ''),
    };
  },
};

/** Sensors, relays, cameras, programmes and all types without their own face: the state, a reading and buttons. */
const SensorFace = observer(function SensorFace({ object, preset, widget, rows }: TileView) {
  const { photoCommand, reset, caption } = currentCatalog().view(object.type, tileActions);
  const toggle = powerControl(object);
  const hasReading = widget.kind === 'analog' || widget.kind === 'pressure';
  const hasStrip = preset.sparkline?.kind === 'status';
  const hasLevel = widget.hasRing && !preset.sparkline;
  const mainButton =
    photoCommand === undefined ? (
      toggle && <Toggle object={object} control={toggle} />
    ) : (
      <CommandButton object={object} kind="shot" command={photoCommand} />
    );
  const resetButton = reset && canReset(object, reset) && (
    <CommandButton object={object} kind="reset" command={reset.command} />
  );
  const buttonCount = [mainButton, resetButton].filter(Boolean).length;
  // In a low tile with a status strip, buttons only fit beside the status.
  const isLow = hasStrip && rows === 1 && buttonCount > 0;
  const textScale = useTileTextScale();
  // With large texts they fit below the status, since tiles grow faster than buttons.
  const gap = isLow && textScale < 1.4 ? 13 + buttonCount * (42 * controlScale(textScale) + 8) : undefined;
  return (
    <StatusFrame gap={gap}>
      <FaceRow>
        {hasReading ? (
          <ValueBlock
            value={readingText(object)}
            unit={objectUnit(object) || (widget.unit && catalogText(widget.unit))}
            size={hasStrip ? 22 : 28}
            caption={hasLevel || hasStrip ? '' : caption}
            id="tile.sensor.reading"
          />
        ) : (
          <p className={styles.hand}>
            {toggle && catalogText(isHeldByProgramme(object, toggle) ? 'app.widgetByProgram' : 'app.widgetManual')}
          </p>
        )}
        <div className={styles.main} data-low={isLow || undefined}>
          {mainButton}
          {resetButton}
        </div>
      </FaceRow>
      {hasReading && hasLevel && <Level share={(objectReading(object) ?? 0) / 100} />}
    </StatusFrame>
  );
});

export const face: Face = { View: SensorFace };

/** Whether a programme controls the switch. */
const isHeldByProgramme = (object: CloudObject, control: ToggleControl) =>
  control.onStatuses.length > 0 && object.isBlocked;

function canReset(object: CloudObject, { path, equals }: NonNullable<TileActions['reset']>): boolean {
  const value = object.valueAt(path);
  return value === equals || (value != null && equals != null && String(value) === String(equals));
}

const Toggle = observer(function Toggle({ object, control }: { object: CloudObject; control: ToggleControl }) {
  const { notices } = useApp();
  const binding = bindControl(object, control);
  const isOn = binding.value === true;
  const isShield = currentCatalog().view(object.type, presentation).switchIcon === 'shield';
  const isLocked = isHeldByProgramme(object, control);
  const [turnOn, turnOff] = isShield ? ['app.arm', 'app.disarm'] : ['app.turnOn', 'app.turnOff'];
  return (
    <TileAction
      icon={isLocked ? 'qci-lock' : isShield ? 'qci-program-security' : 'qelvo-icon-power-off'}
      label={catalogText(isLocked ? 'app.lockedByProgram' : isOn ? turnOff : turnOn)}
      colour={isShield ? 'good' : isOn ? 'accent' : 'idle'}
      isBusy={binding.isBusy}
      hasFailed={binding.hasFailed}
      name="toggle"
      onPress={() => mayCommand(object, notices, { control }) && binding.set(!isOn)}
    />
  );
});

/** The commands that a tile can send besides the switch. */
const commandLooks = {
  shot: { key: 'camera.shot', icon: 'qci-photo-camera', label: 'app.cameraShoot', colour: 'good', name: 'toggle' },
  reset: { key: 'reaction.reset', icon: 'qelvo-icon-rotate', label: 'app.reactionReset', colour: 'bad', name: 'reset' },
} as const;

const CommandButton = observer(function CommandButton(props: {
  object: CloudObject;
  kind: keyof typeof commandLooks;
  command: number;
}) {
  const { object, kind, command } = props;
  const { notices } = useApp();
  const { key, label, ...look } = commandLooks[kind];
  const isAllowed = kind !== 'shot' || objectStatus(object).name !== 'cameraBusy';
  return (
    <TileAction
      {...look}
      label={catalogText(label)}
      isBusy={object.isPathPending(key)}
      hasFailed={object.hasPathFailed(key)}
      onPress={() => mayCommand(object, notices, { key, isAllowed }) && void runCommand(object, notices, command, key)}
    />
  );
});

/** Shows a share from 0 to 1 as a bar. */
function Level({ share }: { share: number }) {
  return (
    <div className={styles.level}>
      <div style={{ width: `${100 * Math.min(Math.max(share, 0), 1)}%` }} />
    </div>
  );
}
