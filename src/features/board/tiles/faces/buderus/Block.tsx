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
import { useTile } from '../../tile';
import { FaceRow, StatusFrame, ValueBlock, ValueRow } from '../../values';
import styles from './buderus.module.css';
import { HeatSources } from './HeatSources';

/** A whole installation: its state, temperatures and faults. */
export const Block = observer(function Block() {
  const { object, columns, rows } = useTile();
  if (columns === 1) return <ModuleCount />;

  const modules = blockModules(object);
  if (!modules.length) return <StatusFrame status={buderusText('NoModules')} />;
  const faults = blockFaults(object, modules);
  const isTall = rows > 1;
  // A low tile has no room for a list of faults.
  const shownFault = isTall ? undefined : faultText(faults);
  return (
    <div className={styles.face} data-faulty={!!shownFault || undefined}>
      <StatusFrame status={shownFault ?? blockSummary(object, modules)}>
        <div className={styles.values}>
          <ValueRow>
            {installationValues(modules).map(({ caption, value }) => (
              <ValueBlock key={caption} value={value?.toFixed(1)} unit="°" size={26} caption={caption} />
            ))}
          </ValueRow>
        </div>
        {isTall && (
          <>
            <FaultList faults={faults} />
            <HeatSources sources={heatSources(object, modules)} />
          </>
        )}
      </StatusFrame>
    </div>
  );
});

const ModuleCount = observer(function ModuleCount() {
  const count = moduleCount(useTile().object);
  return (
    <StatusFrame>
      <FaceRow>{count > 0 && <p className={styles.note}>{buderusText('ModulesCount', { count })}</p>}</FaceRow>
    </StatusFrame>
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
      {faults.length > shownFaults.length && <li className={styles.note}>+{faults.length - shownFaults.length}</li>}
    </ul>
  );
});
