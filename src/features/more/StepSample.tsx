import { stepSetpoint } from '../../controls/stepping/stepSetpoint';
import { readableNumber } from '../../core/texts/readableNumber';
import { Icon } from '../../ui/icons/Icon';
import styles from './StepSample.module.css';

const range = { min: 5, max: 35, step: 0.1, precision: 1 };

/** Shows what two taps do with a step: with "0.5", they lead from 15.0° to 15.5° and 16.0°. */
export function StepSample({ step }: { step: string }) {
  const shownStep = step === '0.5' || step === '1' ? step : '0.1';
  const once = stepSetpoint(15, 1, Number(shownStep), range);
  const twice = stepSetpoint(once, 1, Number(shownStep), range);
  const [from, ...steps] = [15, once, twice].map((value) => `${readableNumber(value.toFixed(1))}°`);
  return (
    <span className={styles.sample} data-testid={`settings.setpoint-sample.${shownStep}`}>
      <span className={styles.stepper}>
        <Icon name="minus" size={14} />
        {from}
        <Icon name="plus" size={14} />
      </span>
      {steps.map((text) => (
        <span key={text}>→ {text}</span>
      ))}
    </span>
  );
}
