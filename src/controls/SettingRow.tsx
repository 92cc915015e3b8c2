import { observer } from 'mobx-react-lite';
import { type ComponentType, useEffect, useReducer, useState } from 'react';
import { whyLocked } from '../core/catalog/binding/locks';
import { numberAt } from '../core/catalog/binding/metrics';
import type { CatalogEntry } from '../core/catalog/settings';
import type { CloudObject } from '../core/objects/cloudObject';
import { Description } from '../ui/fields/Description';
import { RowFrame } from '../ui/rows/RowFrame';
import type { KindProps, SettingHelpers } from './kinds/kind';
import { type KindView, viewOf } from './kinds/kinds';
import styles from './settings.module.css';

interface SettingRowProps extends SettingHelpers {
  object: CloudObject;
  entry: CatalogEntry;
}

/** A setting's control, and the reason if it can't be changed. */
export const SettingRow = observer(function SettingRow({ object, entry, ...helpers }: SettingRowProps) {
  const { control, caption, description, requires, requiresHint } = entry;
  const isReady = requires.every((path) => (numberAt(object, path) ?? 0) > 0);
  const isSyncing = object.isSystemSyncing && control.kind !== 'readout';
  const lockReason = control.kind === 'readout' ? undefined : whyLocked(object, 'path' in control ? control.path : '');
  const hint = isReady ? undefined : requiresHint;
  return (
    <div className={isSyncing ? styles.syncing : undefined} data-testid={`control.${control.id}`}>
      <Loaded
        view={viewOf(control)}
        object={object}
        control={control}
        title={caption}
        isDisabled={!isReady || isSyncing}
        whyNot={lockReason ?? hint}
        {...helpers}
      />
      {(description || hint || lockReason) && (
        <div className={styles.notes}>
          <Description text={description} isLocked={!!lockReason} whyNot={lockReason} />
          {hint && <p className={styles.hint}>{hint}</p>}
        </div>
      )}
    </div>
  );
});

/** Shows only the caption while the view's code loads. If that fails, the view itself tries again, then throws. */
function Loaded({ view, ...props }: KindProps & { view: KindView<KindProps> }) {
  const [hasFailed, setFailed] = useState(false);
  const [, rerender] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    view.load()?.then(rerender, () => setFailed(true));
  }, [view]);
  const View: ComponentType<KindProps> = view;
  return view.load() && !hasFailed ? <RowFrame title={props.title} /> : <View {...props} />;
}
