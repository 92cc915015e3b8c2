import { observer } from 'mobx-react-lite';
import { ownMode } from '../../core/catalog/binding/modes';
import { SetpointBinding } from '../../core/catalog/binding/setpoint';
import { catalogText } from '../../core/texts/catalogTexts';
import { readableNumber } from '../../core/texts/readableNumber';
import { translate } from '../../core/texts/translate';
import { LiveRegion } from '../../ui/basics/LiveRegion';
import { numberText } from '../../ui/fields/inputFilters';
import { StepButton } from '../../ui/fields/StepButton';
import { TextInput } from '../../ui/fields/TextInput';
import { useTyping } from '../../ui/fields/useTyping';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { textWidth } from '../../ui/theme/textWidth';
import type { Stepping } from './stepping';
import styles from './stepping.module.css';

interface SetpointStepperProps {
  stepping: Stepping;
  /** On a tile, the number has a caption. */
  look?: 'regular' | 'compact' | 'tile';
  /** Writes the number, by default with all decimals of its range and in the form of the language. */
  write?: (value: number) => string;
  /** Prefix of the buttons' test ids, such as "control.setpoint". */
  id?: string;
}

/** A number between minus and plus. It can also be typed, and held buttons repeat. */
export const SetpointStepper = observer(function SetpointStepper(props: SetpointStepperProps) {
  const { stepping, look = 'regular', write, id } = props;
  const { shownValue, canStep, bound, rule, announcement } = stepping;
  const isOnTile = look === 'tile';
  const setpoint = bound instanceof SetpointBinding ? bound : undefined;
  const missingText = setpoint ? '—' : '--';
  const writeFixed = (value: number) => readableNumber(value.toFixed(rule.range.precision));
  const text = shownValue === undefined ? missingText : (write ?? writeFixed)(shownValue);
  // Nobody types the spaces between thousands.
  const typing = useTyping(text.replaceAll('\u{a0}', ''), !canStep, (typed) => stepping.type(typed));
  const caption = isOnTile && setpoint ? targetCaption(setpoint, shownValue) : '';
  const valueWidth = textWidth(typing.value || '0', 600, isOnTile ? 'Manrope' : 'Dezoru');
  const button = (direction: 'down' | 'up', name: string) => (
    <StepButton
      direction={direction}
      isBusy={bound.isBusy}
      isDisabled={!canStep}
      explainsLock={isOnTile}
      label={
        isOnTile ? stepLabel(direction) : translate(direction === 'up' ? 'Increase setpoint' : 'Decrease setpoint')
      }
      onStep={(times) => stepping.step(direction === 'up' ? times : -times)}
      id={id && `${id}.${name}`}
    />
  );
  return (
    <CommandOutline isAround isBusy={bound.isBusy} hasFailed={bound.hasFailed}>
      <div className={`${styles.stepper} ${styles[look]}`} role="group">
        {button('down', isOnTile ? 'down' : 'decrease')}
        <label className={styles.centre}>
          <span className={styles.field} style={{ '--value': valueWidth }}>
            <TextInput
              {...typing}
              // Otherwise the field wouldn't follow a held button.
              onFocus={undefined}
              selectsAll
              filter={numberText(rule.range.precision, rule.range.min < 0)}
              inputMode="decimal"
              enterKeyHint="done"
              autoComplete="off"
              readOnly={!canStep}
              onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
              aria-label={translate('Target temperature')}
            />
            {shownValue !== undefined && <span className={styles.unit}>°</span>}
          </span>
          {caption && (
            <small
              className={styles.caption}
              title={catalogText('app.setpointShiftHint')}
              style={{ '--value': textWidth(caption, 500) }}
            >
              {caption}
            </small>
          )}
        </label>
        {button('up', isOnTile ? 'up' : 'increase')}
        <LiveRegion>{announcement !== undefined && `${text}°`}</LiveRegion>
      </div>
      {!isOnTile && setpoint && <Shift setpoint={setpoint} value={shownValue} />}
    </CommandOutline>
  );
});

/** The label of a button that changes a circuit's target, as on tiles. */
export const stepLabel = (direction: 'down' | 'up') =>
  catalogText(direction === 'up' ? 'app.setpointUp' : 'app.setpointDown');

/** The difference from the setpoint of the mode, in words. */
function Shift({ setpoint, value }: { setpoint: SetpointBinding; value: number | undefined }) {
  const shift = setpoint.shiftOf(value);
  return (
    <>
      {shift !== undefined && (
        <p className={styles.note} title={catalogText('app.setpointShiftHint')}>
          {catalogText('app.setpointShiftBefore')} {signedShift(setpoint, shift)} °C{' '}
          {catalogText('app.setpointShiftAfter')}
        </p>
      )}
      {hasOwnTemperature(setpoint) && <p className={styles.note}>{catalogText('app.widgetOwnCaption')}</p>}
    </>
  );
}

/** Whether the user has set a temperature of his own instead of a mode's. */
const hasOwnTemperature = ({ mode }: SetpointBinding) => mode === ownMode;

const signedShift = ({ control }: SetpointBinding, shift: number) =>
  readableNumber((shift > 0 ? '+' : '−') + Math.abs(shift).toFixed(control.precision));

/** The caption of a circuit's target on a tile, such as "Target +0.5". */
export function targetCaption(setpoint: SetpointBinding | undefined, value: number | undefined): string {
  if (setpoint && hasOwnTemperature(setpoint)) return catalogText('app.widgetOwnCaption');
  const shift = setpoint?.shiftOf(value);
  const caption = catalogText('controllers.widgets.circuit.target');
  return shift === undefined ? caption : `${caption} ${signedShift(setpoint!, shift)}`;
}
