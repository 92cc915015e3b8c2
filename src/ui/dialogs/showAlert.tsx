import type { AppNavigator } from '../navigation/navigator';
import { type Action, DialogActions, Wording } from './DialogActions';
import styles from './dialogs.module.css';

export interface Alert {
  title?: string;
  text?: string;
  /** Bold, below the text. */
  warning?: string;
  actions: Action[];
}

function AlertView({ title, text, warning, actions, close }: Alert & { close: (id?: string) => void }) {
  return (
    <div className={`${styles.group} ${styles.alert}`}>
      <Wording title={title} text={text}>
        {warning && <strong>{warning}</strong>}
      </Wording>
      <DialogActions actions={actions} onChoose={close} />
    </div>
  );
}

/** Shows an alert in the middle of the screen. Resolves with the id of the chosen action. */
export function showAlert(navigator: AppNavigator, alert: Alert): Promise<string | undefined> {
  return navigator.dialog(AlertView, alert);
}
