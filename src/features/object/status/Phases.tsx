import { observer } from 'mobx-react-lite';
import { currentCatalog } from '../../../core/catalog/catalog';
import { objectWidget } from '../../../core/catalog/widgets';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { readableNumber } from '../../../core/texts/readableNumber';
import { writeNumber } from '../../../ui/fields/number';
import styles from './Phases.module.css';

const allPhases = ['A', 'B', 'C'];

/** The readings of each phase of an electricity meter. */
export const Phases = observer(function Phases({ object }: { object: CloudObject }) {
  const widget = currentCatalog().view(object.type, objectWidget);
  if (widget?.kind !== 'energy') return null;
  const phases = widget.phases === 1 ? ['A'] : allPhases;
  const readingText = (path: string, decimals: number) => {
    const value = object.valueAt(`dashboard.${path}`);
    return typeof value === 'number' ? readableNumber(writeNumber(value, decimals)) : '—';
  };
  const heading = (quantity: string, unit: string) => `${catalogText(quantity)}, ${catalogText(`units.${unit}`)}`;
  return (
    <section className={styles.card} data-testid="object.phases">
      <table className={styles.table}>
        <thead>
          <tr>
            <th scope="col">{catalogText('app.phase')}</th>
            <th scope="col">{heading('app.current', 'a')}</th>
            <th scope="col">{heading('overview.voltage', 'v')}</th>
            <th scope="col">{heading('overview.power', 'kilowatt')}</th>
          </tr>
        </thead>
        <tbody>
          {phases.map((letter) => {
            const phase = `phases.${letter.toLowerCase()}`;
            return (
              <tr key={letter}>
                <th scope="row">{catalogText(`overview.phase${letter}`)}</th>
                <td>{readingText(`${phase}.current`, 2)}</td>
                <td>{readingText(`${phase}.voltage`, 1)}</td>
                <td>{readingText(`${phase}.power`, 2)}</td>
              </tr>
            );
          })}
        </tbody>
      </table>
      {phases.length > 1 && (
        <p className={styles.total}>
          {catalogText('overview.powerTotal')}
          <span>{`${readingText('total_power', 2)} ${catalogText('units.kilowatt')}`}</span>
        </p>
      )}
    </section>
  );
});
