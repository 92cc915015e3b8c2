import { observer } from 'mobx-react-lite';
import {
  blockModules,
  buderusKind,
  buderusText,
  linkText,
  slotsOf,
} from '../../../../core/catalog/binding/buderus/modules';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import styles from './SlotsCard.module.css';

/** The connection to a Buderus installation, and the modules in its slots. */
export const SlotsCard = observer(function SlotsCard({ object }: { object: CloudObject }) {
  if (buderusKind(object.type) !== 'block') return null;
  const adapter = blockModules(object).find(({ type }) => buderusKind(type) === 'adapter');
  return (
    <Section title={buderusText('Slots')} look="card">
      <Row title={buderusText('ControllerLink')} value={linkText(object)} id="buderus.link" />
      {(adapter ? slotsOf(adapter) : []).map(({ label, module, isFree, error }) => (
        <Row
          key={label}
          title={buderusText('Slot', { slot: label })}
          value={
            <div className={styles.slot} data-fault={!!error || undefined}>
              {isFree && !error ? <small>{module}</small> : module}
              {!isFree && <small>{error ?? buderusText('SlotOk')}</small>}
            </div>
          }
          id={`buderus.slot.${label}`}
        />
      ))}
    </Section>
  );
});
