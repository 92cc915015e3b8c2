import { observer } from 'mobx-react-lite';
import { mayCommand } from '../../../../../controls/commands';
import { bindControl } from '../../../../../core/catalog/binding/controlBinding';
import { objectStatus } from '../../../../../core/catalog/binding/status';
import { controlsOf } from '../../../../../core/catalog/binding/values';
import type { ModeControl } from '../../../../../core/catalog/controls';
import { settingsCommand } from '../../../../../core/model/commandCodes';
import type { CloudObject } from '../../../../../core/objects/cloudObject';
import { catalogText } from '../../../../../core/texts/catalogTexts';
import { useApp } from '../../../../../ui/appContext';
import { Segments } from '../../../../../ui/choices/Segments';
import { Icon } from '../../../../../ui/icons/Icon';
import { CommandOutline } from '../../../../../ui/motion/CommandOutline';
import { controlScale, useTileTextScale } from '../../look';
import { computedValue, useTile } from '../../tile';
import { TileSwitch } from '../../TileSwitch';
import { StatusFrame } from '../../values';
import { Channel, Target } from './Channel';
import styles from './Heating.module.css';
import { switchAt, temperatureAt } from './settings';

const powerControl = switchAt('settings.global.coolant');
const modePath = 'settings.coolant.mode';

/** The modes: by the temperature of the water, that of the air, or the weather. */
const water = 0;
const air = 1;
const weather = 2;

/** The section with the target of each mode. The weather mode has none. */
const targetSections: Readonly<Record<number, string | undefined>> = {
  [water]: 'settings.coolant',
  [air]: 'settings.air',
};

/** The heating of a boiler: its target, its switch and its mode. */
export const Heating = observer(function Heating({ preset }: { preset: number }) {
  const { object, rows } = useTile();
  const hasModes = controlsOf(object).some((control) => 'path' in control && control.path === modePath);
  const mode = hasModes ? Number(object.valueAt(modePath)) || water : water;
  const isAir = mode === air;
  const targetSection = targetSections[mode];
  const isLocked = object.isPathLocked(powerControl.path);
  const isDisabled = isLocked || !computedValue(() => takesCommands(object));
  const scale = controlScale(useTileTextScale());
  // On a low tile, the choice of modes is beside the status.
  const isLow = rows === 1;
  const modesWidth = (mode === weather ? 3 : 2) * 58 * scale;
  return (
    <StatusFrame gap={isLow ? modesWidth + 21 : undefined}>
      <Channel
        id="tile.boiler"
        actualPath="dashboard.heating.temperature"
        caption={catalogText(isAir ? 'app.widgetCoolantCaption' : 'controllers.widgets.circuit.actual')}
        target={
          targetSection && (
            <Target
              key={targetSection}
              control={temperatureAt(object, targetSection)}
              caption={catalogText(isAir ? 'app.widgetAirTargetCaption' : 'controllers.widgets.circuit.target')}
              decimals={1}
              isDisabled={isDisabled}
              id="tile.boiler"
            />
          )
        }
        power={
          <TileSwitch
            control={powerControl}
            label={catalogText('app.heatingChannel')}
            isDisabled={isDisabled}
            name="heating"
          />
        }
      >
        <div className={styles.modes} data-low={isLow || undefined} style={{ width: isLow ? modesWidth : undefined }}>
          {isLocked ? <Lock preset={preset} /> : hasModes && <Modes mode={mode} isDisabled={isDisabled} />}
        </div>
      </Channel>
    </StatusFrame>
  );
});

function takesCommands(object: CloudObject): boolean {
  const { code, name } = objectStatus(object);
  return object.isControllable && !!code && name !== 'noConnection';
}

/** The weather mode can't be selected here, only left. */
const Modes = observer(function Modes({ mode, isDisabled }: { mode: number; isDisabled: boolean }) {
  const { object, commandId } = useTile();
  const { notices } = useApp();
  const options = [
    { value: water, label: catalogText('app.adapterModeCoolantShort'), conditions: [] },
    { value: air, label: catalogText('app.adapterModeAirShort'), conditions: [] },
  ];
  const control: ModeControl = {
    kind: 'modes',
    id: modePath,
    path: modePath,
    payloadKey: modePath,
    command: settingsCommand,
    options,
  };
  const binding = bindControl(object, control);
  const weatherOption = { value: weather, label: catalogText('app.adapterModePzaShort') };
  return (
    <CommandOutline isAround isBusy={binding.isBusy} hasFailed={binding.hasFailed}>
      <Segments
        label={catalogText('global.objectMode')}
        options={mode === weather ? [...options, weatherOption] : options}
        value={mode}
        onChange={(chosen) => mayCommand(object, notices, { control }) && binding.set(chosen)}
        isDisabled={isDisabled}
        id={`${commandId}.mode`}
      />
    </CommandOutline>
  );
});

/** Says why nothing can be changed. */
const Lock = observer(function Lock({ preset }: { preset: number }) {
  const { object } = useTile();
  return (
    <p className={styles.lock} data-testid={`dashboard.tile.${object.id}.${preset}.lock`}>
      <Icon name="qci-lock" size={14} />
      {catalogText(object.isBlocked ? 'app.widgetLockedByProgram' : 'app.widgetLockedByBypass')}
    </p>
  );
});
