import { observer } from 'mobx-react-lite';
import { Switch } from 'react-aria-components/Switch';
import { readJsonPath } from '../../core/json/read';
import { bindOutput, outputDelay, outputState } from '../../core/objects/outputs';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { ConnectionScope, useLock } from '../../ui/rows/ConnectionScope';
import type { HolderProps } from '../showRecord';
import styles from './OutputTile.module.css';

/** What fills the tile of an output: its switch, and what else decides when it goes off. */
export const OutputTile = observer(function OutputTile({ holder }: HolderProps) {
  const { record } = holder;
  const delay = outputDelay(record);
  const isUsed = readJsonPath(['state', 'block_local_id'], record.json, 'integer') !== undefined;
  return (
    <div className={styles.tile}>
      {outputState(record) !== 'disconnected' && (
        <ConnectionScope isOnline={record.connectionStatus === 1} isOwnSystem>
          <OutputSwitch holder={holder} />
        </ConnectionScope>
      )}
      <div className={styles.facts}>
        {!!delay && <p>{`${delay}${translate(' sec')}`}</p>}
        {isUsed && <p>{translate('Used')}</p>}
      </div>
    </div>
  );
});

const OutputSwitch = observer(function OutputSwitch({ holder }: HolderProps) {
  const { notices } = useApp();
  const lock = useLock({ needsConnection: true });
  const { value = false, set } = bindOutput(holder, notices);
  return (
    <Switch
      className={styles.switch!}
      aria-label={holder.name}
      isSelected={value}
      onChange={(isOn) => (lock ? lock.explain?.() : set(isOn))}
      data-testid={`output.${holder.id}.state`}
    >
      <span className={styles.track} />
    </Switch>
  );
});
