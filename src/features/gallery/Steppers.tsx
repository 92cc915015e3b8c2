import { observer } from 'mobx-react-lite';
import { SetpointStepper } from '../../controls/stepping/SetpointStepper';
import { useStepping } from '../../controls/stepping/useStepping';
import { bindControl } from '../../core/catalog/binding/controlBinding';
import type { NumberControl } from '../../core/catalog/controls';
import type { CloudObject } from '../../core/objects/cloudObject';
import { Section } from '../../ui/rows/Section';
import styles from './gallery.module.css';

/** The steppers for a number, as they look on pages and on tiles. */
export const Steppers = observer(function Steppers(props: { object: CloudObject; control: NumberControl }) {
  return (
    <>
      <Section look="card" title="Компактная уставка">
        <Stepper {...props} look="compact" />
      </Section>
      <Section look="card" title="Уставка на плитке">
        <Stepper {...props} look="tile" />
      </Section>
    </>
  );
});

interface StepperProps {
  object: CloudObject;
  control: NumberControl;
  look: 'compact' | 'tile';
}

const Stepper = observer(function Stepper({ object, control, look }: StepperProps) {
  const stepping = useStepping(bindControl(object, control), { range: control, step: 'account', pause: 700 });
  return (
    <div className={styles.stepper}>
      <SetpointStepper stepping={stepping} look={look} id={`gallery.${look}`} />
    </div>
  );
});
