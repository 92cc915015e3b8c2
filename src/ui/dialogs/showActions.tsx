import type { AppNavigator } from '../navigation/navigator';
import { type Action, DialogActions, Wording } from './DialogActions';
import styles from './dialogs.module.css';

export interface ActionSheet {
  title?: string;
  text?: string;
  actions: Action[];
  /** The label of the last button, which is set apart and chooses nothing. */
  cancelLabel: string;
  cancelId?: string;
}

function ActionSheetView(props: ActionSheet & { close: (id?: string) => void }) {
  const { title, text, actions, cancelLabel, cancelId = 'cancel', close } = props;
  return (
    <div className={styles.sheet}>
      {(title || text || actions.length > 0) && (
        <div className={styles.group}>
          <Wording title={title} text={text} />
          <DialogActions actions={actions} onChoose={close} />
        </div>
      )}
      <div className={styles.group}>
        <DialogActions actions={[{ id: cancelId, label: cancelLabel, isDefault: true }]} onChoose={() => close()} />
      </div>
    </div>
  );
}

/** Shows an action sheet at the lower edge. Resolves with the id of the chosen action. */
export function showActions(navigator: AppNavigator, sheet: ActionSheet): Promise<string | undefined> {
  return navigator.sheet(ActionSheetView, sheet, { handle: false });
}
