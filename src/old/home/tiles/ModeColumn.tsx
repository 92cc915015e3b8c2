import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { degrees } from '../../../controls/old/degrees';
import type { HolderProps } from '../../../controls/old/showRecord';
import type { Stepping } from '../../../controls/stepping/stepping';
import { useStepping } from '../../../controls/stepping/useStepping';
import {
  type HeatingMode,
  heatingModeOf,
  heatingModeText,
  isCoolantCurve,
  presetValue,
  programmeVariant,
} from '../../../core/model/old/heatingProgramme';
import { isCircuitsProgramme } from '../../../core/model/old/kinds';
import { offersSummer } from '../../../core/model/old/offeredModes';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { selectMode } from '../../../core/objects/old/programme';
import { translate } from '../../../core/texts/translate';
import { LiveRegion } from '../../../ui/basics/LiveRegion';
import { StepButton } from '../../../ui/fields/StepButton';
import { useLock } from '../../../ui/rows/ConnectionScope';
import { type Adjuster, adjusterOf } from './adjuster';
import { modeInForce } from './circuitState';
import styles from './ProgrammeTile.module.css';

/** The modes of a heating programme on its tile, and the buttons that adjust the temperature. */
export const ModeColumn = observer(function ModeColumn({ holder }: HolderProps) {
  const { record } = holder;
  // Remounts when the mode changes: unsent steps were meant for the old one.
  const isCircuit = programmeVariant(record) === 'circuit';
  return <Column key={isCircuit ? modeInForce(record) : ''} holder={holder} />;
});

const Column = observer(function Column({ holder }: HolderProps) {
  const { record } = holder;
  const lock = useLock({ needsConnection: true });
  const mayChange = () => {
    lock?.explain?.();
    return !lock;
  };
  const isClassic = programmeVariant(record) === 'classic';
  // In the programme of all circuits, the modes have no temperatures: each circuit has its own.
  const hasTemperatures = !isCircuitsProgramme(record);
  const selectedMode = isClassic ? holder.presetMode : heatingModeOf(record);
  const activeMode = !isClassic && hasTemperatures ? modeInForce(record) : undefined;
  const adjuster = adjusterOf(holder);
  const stepping = useStepping(adjuster.bound, { ...adjuster.rule, mayStep: mayChange });

  const select = (mode: HeatingMode) => {
    if (!mayChange()) return;
    stepping.flush();
    selectMode(holder, mode);
  };
  const hasSummer = !isClassic && offersSummer(record);
  const isStacked = isCircuitsProgramme(record) && programmeVariant(record) !== 'global';
  // A short name if the schedule shares its row with the summer mode.
  const nameOf = (mode: HeatingMode) =>
    mode === 'Schedule' && hasSummer && !isStacked ? translate('Schedule_short') : heatingModeText(mode);
  const modeButton = (mode: HeatingMode) => (
    <Button
      key={mode}
      className={styles.mode!}
      aria-pressed={mode === selectedMode}
      isDisabled={isClassic && mode !== 'Schedule' && presetValue(record, mode) === undefined}
      onPress={() => select(mode)}
      data-in-force={mode === activeMode || undefined}
      data-testid={`mode.${mode}`}
    >
      {nameOf(mode)}
      {hasTemperatures && modeValueText(record, mode, isClassic)}
    </Button>
  );
  return (
    <div className={styles.modes}>
      {(['Economy', 'Standart', 'Comfort'] as const).map(modeButton)}
      {isStacked ? (
        (['Schedule', 'Summer'] as const).map(modeButton)
      ) : (
        <div className={styles.pair}>
          {modeButton('Schedule')}
          {hasSummer && modeButton('Summer')}
        </div>
      )}
      {hasTemperatures && (
        <ValueAdjuster
          adjuster={adjuster}
          stepping={stepping}
          mayChange={mayChange}
          onSelect={() => select('OwnValue')}
        />
      )}
    </div>
  );
});

interface ValueAdjusterProps {
  adjuster: Adjuster;
  stepping: Stepping;
  mayChange: () => boolean;
  onSelect: () => void;
}

const ValueAdjuster = observer(function ValueAdjuster(props: ValueAdjusterProps) {
  const { adjuster, stepping, mayChange, onSelect } = props;
  const step = (times: number) => {
    if (!mayChange()) return false;
    adjuster.selectOwnValue?.();
    return stepping.step(times);
  };
  const stepButton = (direction: 'down' | 'up') => (
    <StepButton
      direction={direction}
      isDisabled={!stepping.canStep && !adjuster.selectOwnValue}
      onStep={(times) => step(direction === 'up' ? times : -times)}
      id={`programme.${direction}`}
    />
  );
  const valueText = stepping.shownValue === undefined ? '--' : adjuster.format(stepping.shownValue);
  return (
    <div className={styles.adjuster} role="group" aria-label={translate('Own value')}>
      <small>{translate('Own value')}</small>
      <div data-active={adjuster.isActive || undefined}>
        {stepButton('down')}
        {adjuster.selectOwnValue ? (
          <Button
            className={styles.number!}
            onPress={onSelect}
            aria-pressed={adjuster.isActive}
            data-testid="programme.own"
          >
            {valueText}
          </Button>
        ) : (
          <div className={styles.number} data-testid="programme.own">
            {valueText}
          </div>
        )}
        {stepButton('up')}
      </div>
      <LiveRegion>{stepping.announcement !== undefined && valueText}</LiveRegion>
    </div>
  );
});

/** The text after a mode's name: its temperature, or that a weather curve sets it. */
function modeValueText(programme: ObjectRecord, mode: HeatingMode, isClassic: boolean): string | undefined {
  if (mode === 'Schedule' || mode === 'Summer') return undefined;
  const value = isCoolantCurve(programme, mode) ? translate('PZA') : degrees(presetValue(programme, mode));
  if (isClassic) return ` ${value ?? '-'}`;
  return value && `: ${value}`;
}
