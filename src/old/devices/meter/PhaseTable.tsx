import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { meterPhases, phaseReading, totalPower } from '../../../core/model/old/meterPhases';
import { translate } from '../../../core/texts/translate';
import { writeNumber } from '../../../ui/fields/number';
import styles from './PhaseTable.module.css';

interface ReadingProps {
  value: number | undefined;
  decimals: number;
  unit: string;
}

function Reading({ value, decimals, unit }: ReadingProps) {
  return (
    <td>
      {value === undefined ? '--' : writeNumber(value, decimals)}
      <small>{unit}</small>
    </td>
  );
}

/** A column heading with a short form for narrow tables. */
function Heading({ long, short }: { long: string; short: string }) {
  return (
    <th scope="col" aria-label={long}>
      <span className={styles.long}>{long}</span>
      <span className={styles.short}>{short}</span>
    </th>
  );
}

/** The current readings of an electricity meter, each phase on its own colour. */
export const PhaseTable = observer(function PhaseTable({ holder: { record } }: HolderProps) {
  const phases = meterPhases(record);
  return (
    <section className={styles.frame}>
      <table className={styles.table}>
        <thead>
          <tr>
            <th scope="col">{translate('Фаза')}</th>
            <th scope="col">{translate('Ток')}</th>
            <Heading long={translate('Напряжение')} short={translate('Напряж.')} />
            <Heading long={translate('Мощность')} short={translate('Мощн.')} />
          </tr>
        </thead>
        <tbody>
          {phases.map((phase) => {
            const current = phaseReading(record, phase, 'current');
            return (
              <tr key={phase.letter} className={styles.phase} style={{ '--phase': phase.colour }}>
                <th scope="row">{phase.letter}</th>
                <Reading value={current} decimals={current === 0 ? 0 : 1} unit={translate(' А')} />
                <Reading value={phaseReading(record, phase, 'voltage')} decimals={1} unit={translate(' В')} />
                <Reading value={phaseReading(record, phase, 'power')} decimals={2} unit={translate(' кВт')} />
              </tr>
            );
          })}
          {phases.length > 1 && (
            <tr>
              <th scope="row" colSpan={3} aria-label={translate('Полная мощность')} />
              <Reading value={totalPower(record)} decimals={2} unit={translate(' кВт')} />
            </tr>
          )}
        </tbody>
      </table>
    </section>
  );
});
