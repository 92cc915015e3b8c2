import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import type { AppNavigator } from '../navigation/navigator';
import { Button } from './Button';
import styles from './explain.module.css';

export interface Help {
  title: string;
  text?: string;
  /** Shown as a numbered list. */
  points?: string[];
}

const Explanation = observer(function Explanation({ title, text, points = [], close }: Help & { close: () => void }) {
  return (
    <article className={styles.explanation}>
      <h2 className={styles.title}>{title}</h2>
      {text && <p className={styles.text}>{text}</p>}
      {points.length > 0 && (
        <ol className={styles.points}>
          {points.map((item, at) => (
            <li key={at}>{item}</li>
          ))}
        </ol>
      )}
      <Button kind="plain" label={translate('Close')} onPress={close} />
    </article>
  );
});

/** Shows an explanation in a sheet. Resolves when the sheet is closed. */
export async function explain(navigator: AppNavigator, help: Help): Promise<void> {
  await navigator.sheet(Explanation, help);
}
