import { observer } from 'mobx-react-lite';
import {
  blockModules,
  buderusText,
  isReporting,
  moduleCount,
} from '../../../../../core/catalog/binding/buderus/modules';
import {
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
  if (columns === 1) {
    const count = moduleCount(object);
    return (
      <StatusFrame>
        <FaceRow>{count > 0 && <p className={styles.note}>{buderusText('ModulesCount', { count })}</p>}</FaceRow>
      </StatusFrame>
    );
  }

  const modules = blockModules(object);
  if (!modules.length) return <StatusFrame status={buderusText('NoModules')} />;
  const faults = blockFaults(object, modules);
  const [firstFault] = faults;
  const isTall = rows > 1;
  const furtherCount = faults.length > 1 ? ` +${faults.length - 1}` : '';
  const status =
    isTall || !firstFault ? blockSummary(object, modules) : `${firstFault.module} — ${firstFault.text}${furtherCount}`;
  const shownFaults = faults.slice(0, faults.length < 5 ? 4 : 3);
  return (
    <div className={styles.face} data-faulty={(!isTall && !!firstFault) || undefined}>
      <StatusFrame status={status}>
        <div className={styles.values}>
          <ValueRow>
            {installationValues(modules).map(({ caption, value }) => (
              <ValueBlock key={caption} value={value?.toFixed(1)} unit="°" size={26} caption={caption} />
            ))}
          </ValueRow>
        </div>
        {isTall && (
          <>
            <ul className={styles.faults} data-testid="tile.buderus.faults">
              {!firstFault && isReporting(object) && <li className={styles.note}>{buderusText('NoFaults')}</li>}
              {shownFaults.map(({ module, text, detail }) => (
                <li key={module + text} title={detail}>
                  {module} — {text}
                </li>
              ))}
              {faults.length > shownFaults.length && (
                <li className={styles.note}>+{faults.length - shownFaults.length}</li>
              )}
            </ul>
            <HeatSources sources={heatSources(object, modules)} />
          </>
        )}
      </StatusFrame>
    </div>
  );
});
