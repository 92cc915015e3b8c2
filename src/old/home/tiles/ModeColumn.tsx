import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { degrees } from '../../../controls/old/degrees';
import type { HolderProps } from '../../../controls/showRecord';
import { useStepping } from '../../../controls/stepping/useStepping';
import {
  type HeatingMode,
  heatingModeOf,
  heatingModeText,
  isCoolantCurve,
  presetValue,
  programmeVariant,
} from '../../../core/model/heatingProgramme';
import { isCircuitsProgramme } from '../../../core/model/kinds';
import { offersSummer } from '../../../core/model/offeredModes';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { selectMode } from '../../../core/objects/programme';
import { translate } from '../../../core/texts/translate';
import { LiveRegion } from '../../../ui/basics/LiveRegion';
import { StepButton } from '../../../ui/fields/StepButton';
import { useLock } from '../../../ui/rows/ConnectionScope';
import { adjusterOf } from './adjuster';
import { modeNow } from './circuitState';
import styles from './ProgrammeTile.module.css';

/** The modes of a heating programme on its tile, and the buttons that adjust the temperature. */
export const ModeColumn = observer(function ModeColumn({ holder }: HolderProps) {
  const { record } = holder;
  // Remounts when the mode changes: unsent steps were meant for the old one.
  const isCircuit = programmeVariant(record) === 'circuit';
  return <Column key={isCircuit ? modeNow(record) : ''} holder={holder} />;
});

const Column = observer(function Column({ holder }: HolderProps) {
  const { record } = holder;
  const lock = useLock({ needsConnection: true });
  const mayChange = () => {
    lock?.explain?.();
    return !lock;
  };
  const sort = programmeVariant(record);
  const isClassic = sort === 'classic';
  const hasOwnValue = !isCircuitsProgramme(record);
  const current = isClassic ? holder.presetMode : heatingModeOf(record);
  const inForce = isClassic || !hasOwnValue ? undefined : modeNow(record);
  const adjuster = adjusterOf(holder);
  const stepping = useStepping(adjuster.bound, { ...adjuster.rule, mayStep: mayChange });

  const choose = (mode: HeatingMode) => {
    if (!mayChange()) return;
    stepping.flush();
    selectMode(holder, mode);
  };
  const step = (times: number) => {
    if (!mayChange()) return false;
    adjuster.begin?.();
    return stepping.step(times);
  };
  const hasSummer = !isClassic && offersSummer(record);
  // A short name, since the schedule shares its row with the summer mode.
  const nameOf = (mode: HeatingMode) =>
    mode === 'Schedule' && hasSummer ? translate('Schedule_short') : heatingModeText(mode);
  const chip = (mode: HeatingMode) => (
    <Button
      key={mode}
      className={styles.mode!}
      aria-pressed={mode === current}
      isDisabled={isClassic && mode !== 'Schedule' && presetValue(record, mode) === undefined}
      onPress={() => choose(mode)}
      data-in-force={mode === inForce || undefined}
      data-testid={`mode.${mode}`}
    >
      {[nameOf(mode), hasOwnValue && noteOf(record, mode, isClassic)].filter(Boolean).join(' ')}
    </Button>
  );
  const button = (direction: 'down' | 'up') => (
    <StepButton
      direction={direction}
      isDisabled={!stepping.canStep && !adjuster.begin}
      onStep={(times) => step(direction === 'up' ? times : -times)}
      id={`programme.${direction}`}
    />
  );
  const shown = stepping.shown === undefined ? '--' : adjuster.write(stepping.shown);
  return (
    <div className={styles.modes}>
      {(['Economy', 'Standart', 'Comfort'] as const).map(chip)}
      <div className={styles.pair}>
        {chip('Schedule')}
        {hasSummer && chip('Summer')}
      </div>
      {hasOwnValue && (
        <div className={styles.adjuster} role="group" aria-label={translate('Own value')}>
          <small>{translate('Own value')}</small>
          <div data-active={adjuster.isActive || undefined}>
            {button('down')}
            {adjuster.begin ? (
              <Button className={styles.number!} onPress={() => choose('OwnValue')} data-testid="programme.own">
                {shown}
              </Button>
            ) : (
              <div className={styles.number} data-testid="programme.own">
                {shown}
              </div>
            )}
            {button('up')}
          </div>
          <LiveRegion>{stepping.announcement !== undefined && shown}</LiveRegion>
        </div>
      )}
    </div>
  );
});

function noteOf(programme: ObjectRecord, mode: HeatingMode, isClassic: boolean): string | undefined {
  if (mode === 'Schedule' || mode === 'Summer') return undefined;
  if (isCoolantCurve(programme, mode)) return translate('PZA');
  return degrees(presetValue(programme, mode)) ?? (isClassic ? '-' : undefined);
}
