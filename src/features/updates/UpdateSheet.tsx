/*
 * Shows the installed and the latest version side by side and lets the user take the update or put
 * it off. It neither compares the versions nor starts the update: the choice goes back through
 * `close`, and the caller acts on it.
 */
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { Icon } from '../../ui/icons/Icon';
import styles from './updates.module.css';

interface UpdateSheetProps {
  /**
   * Both versions are printed as they come, so they must already be fit for display.
   */
  installedVersion: string;
  latestVersion: string;
  /** Called with true if the user wants the newer version now. */
  close: (isWanted?: boolean) => void;
}

/** Offers a newer version of the app. */
export default function UpdateSheet({ installedVersion, latestVersion, close }: UpdateSheetProps) {
  // The round button and "Later" both call `close()` without an argument, so the caller gets
  // undefined, not false, for a refusal.
  return (
    <article className={styles.sheet} data-testid="app_update.sheet">
      <div className={styles.close}>
        <Button
          kind="round"
          icon="close"
          label={translate('Close')}
          onPress={() => close()}
          id="app_update.sheet.close"
        />
      </div>
      <Picture />
      <h2 className={styles.title}>{translate('App-update-title')}</h2>
      <p className={styles.text}>{translate('App-update-text')}</p>
      <p className={styles.versions}>
        {installedVersion} <Icon name="forward" size={14} /> <b>{latestVersion}</b>
      </p>
      <Button label={translate('Update-app')} onPress={() => close(true)} id="app_update.sheet.update" />
      <div className={styles.later}>
        <Button kind="plain" label={translate('Later')} onPress={() => close()} id="app_update.sheet.later" />
      </div>
    </article>
  );
}

/** A phone, with an arrow that points down to a house. */
function Picture() {
  // Later shapes cover earlier ones, so the screen has to follow the body of the phone. It is
  // inset by 5 units at the sides (66 to 71) and by 7 at the top (12 to 19).
  return (
    <svg className={styles.picture} viewBox="0 0 200 132" width={200} height={132} aria-hidden="true">
      <circle cx="100" cy="66" r="62" opacity=".12" />
      <rect x="66" y="12" width="68" height="116" rx="13" opacity=".3" />
      <rect x="71" y="19" width="58" height="102" rx="8" className={styles.screen} />
      <path d="M79 100V82l21-17 21 17v18a4 4 0 0 1-4 4H83a4 4 0 0 1-4-4Z" />
      <path d="M100 58 88 46h7V30h10v16h7Z" />
      <circle cx="36" cy="40" r="5" opacity=".45" />
      <circle cx="168" cy="86" r="7" opacity=".45" />
      <circle cx="160" cy="28" r="3" opacity=".6" />
    </svg>
  );
}
