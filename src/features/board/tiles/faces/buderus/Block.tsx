import { observer } from 'mobx-react-lite';
import {
  blockModules,
  buderusText,
  isReporting,
  moduleCount,
} from '../../../../../core/catalog/binding/buderus/modules';
import {
  type BlockFault,
  blockFaults,
  blockSummary,
  heatSources,
  installationValues,
} from '../../../../../core/catalog/binding/buderus/overview';
import { objectStatus } from '../../../../../core/catalog/binding/status';
import { useTile } from '../../tile';
import styles from './buderus.module.css';
import { HeatSources } from './HeatSources';
import { Body, Line, Reading } from './lines';

/** A whole installation: its state, temperatures and faults. */
export const Block = observer(function Block() {
  const { object, columns, rows } = useTile();
  if (columns === 1) {
    const count = moduleCount(object);
    return (
      <Body>
        <Line look="title" id="tile.status">
          {objectStatus(object).label}
        </Line>
        {count > 0 && <Line look="note">{buderusText('ModulesCount', { count })}</Line>}
      </Body>
    );
  }
  const modules = blockModules(object);
  if (!modules.length)
    return (
      <Body>
        <Line look="note">{buderusText('NoModules')}</Line>
      </Body>
    );
  const faults = blockFaults(object, modules);
  const isTall = rows > 1;
  // A low tile has no room for a list of faults.
  const shownFault = isTall ? undefined : faultText(faults);
  return (
    <Body>
      <Line look="headline" isFault={!!shownFault} id="tile.status">
        {shownFault ?? blockSummary(object, modules)}
      </Line>
      <div className={styles.values}>
        {installationValues(modules).map((reading) => (
          <Reading key={reading.caption} {...reading} />
        ))}
      </div>
      {isTall && (
        <>
          <FaultList faults={faults} />
          <HeatSources sources={heatSources(object, modules)} />
        </>
      )}
    </Body>
  );
});

/** The first fault, and the number of the others. */
function faultText([firstFault, ...otherFaults]: readonly BlockFault[]): string | undefined {
  const otherCount = otherFaults.length ? ` +${otherFaults.length}` : '';
  return firstFault && `${firstFault.module} — ${firstFault.text}${otherCount}`;
}

/** Up to four faults; of more, three and the number of the others. */
const FaultList = observer(function FaultList({ faults }: { faults: readonly BlockFault[] }) {
  const { object } = useTile();
  const shownFaults = faults.slice(0, faults.length > 4 ? 3 : 4);
  return (
    <ul className={styles.faults} data-testid="tile.buderus.faults">
      {!faults.length && isReporting(object) && <li className={styles.note}>{buderusText('NoFaults')}</li>}
      {shownFaults.map(({ module, text, detail }) => (
        <li key={module + text} title={detail}>
          {module} — {text}
        </li>
      ))}
      {faults.length > shownFaults.length && <li className={styles.caption}>+{faults.length - shownFaults.length}</li>}
    </ul>
  );
});
