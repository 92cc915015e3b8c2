import { observer } from 'mobx-react-lite';
import { mayCommand } from '../../../../controls/commands';
import { SetpointStepper, targetCaption } from '../../../../controls/stepping/SetpointStepper';
import { useStepping } from '../../../../controls/stepping/useStepping';
import { liveNumber, mixedCoolant } from '../../../../core/catalog/binding/metrics';
import { modeName } from '../../../../core/catalog/binding/modes';
import { bindSetpoint, type SetpointBinding } from '../../../../core/catalog/binding/setpoint';
import { objectStatus } from '../../../../core/catalog/binding/status';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { useApp } from '../../../../ui/appContext';
import { circuitCoolant, circuitCoolantChart, circuitValues } from '../presets';
import { type Face, type TileView, useTile } from '../tile';
import { TileModes } from '../TileModes';
import { FaceRow, MetricStrip, StatusFrame, ValueBlock, ValueRow } from '../values';
import styles from './circuit.module.css';

/** A heating circuit: its temperature, its target and its working mode. */
const CircuitFace = observer(function CircuitFace({ object, preset }: TileView) {
  const setpoint = bindSetpoint(object);
  const hasCoolant = preset.id === circuitCoolant || preset.id === circuitCoolantChart;
  const actual = (
    <ValueBlock
      value={liveNumber(object, 'dashboard.actual')?.toFixed(1)}
      unit="°C"
      size={22}
      caption={catalogText('controllers.widgets.circuit.actual')}
      id="tile.circuit.actual"
    />
  );
  const target = (
    <ValueBlock
      value={liveNumber(object, 'dashboard.setpoint.value')?.toFixed(1)}
      unit="°C"
      size={22}
      caption={targetCaption(setpoint, setpoint?.value)}
      hint={setpoint && catalogText('app.setpointShiftHint')}
      id="tile.circuit.target"
    />
  );
  const coolant = hasCoolant && (
    <ValueBlock
      value={mixedCoolant(object)?.toFixed(1)}
      unit="°C"
      size={22}
      caption={catalogText('app.widgetCoolantCaption')}
      id="tile.circuit.coolant"
    />
  );
  const values = (
    <ValueRow>
      {actual}
      {target}
      {coolant}
    </ValueRow>
  );
  const modes = (
    <div className={styles.mode}>
      <TileModes kind="circuit" />
    </div>
  );
  return (
    <MetricStrip>
      <StatusFrame status={statusText(object)}>
        {preset.id === circuitValues || !setpoint ? (
          <FaceRow>
            {values}
            {preset.id !== circuitValues && modes}
          </FaceRow>
        ) : (
          <div className={styles.body}>
            {actual}
            <Target key={`${setpoint.mode} ${setpoint.preset.path}`} setpoint={setpoint} />
            {coolant}
            {modes}
          </div>
        )}
      </StatusFrame>
    </MetricStrip>
  );
});

export const face: Face = {
  View: CircuitFace,
  modeIcons: (preset) => (preset !== circuitValues ? { size: 28, id: 'tile.circuit.activities' } : undefined),
};

/** State and mode: "Heating · Comfort". */
function statusText(object: CloudObject): string {
  const mode = modeName(object, object.valueAt('dashboard.mode.current'));
  const { label } = objectStatus(object);
  return mode ? `${label} · ${mode}` : label;
}

const Target = observer(function Target({ setpoint }: { setpoint: SetpointBinding }) {
  const { object, commandId } = useTile();
  const { notices } = useApp();
  const { control } = setpoint;
  const stepping = useStepping(setpoint, {
    range: control,
    step: 'account',
    pause: 700,
    mayStep: () => mayCommand(object, notices, { control }),
  });
  return (
    <div className={styles.target}>
      <SetpointStepper stepping={stepping} look="tile" id={`${commandId}.setpoint`} />
    </div>
  );
});
