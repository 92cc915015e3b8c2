import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Icon } from '../../ui/icons/Icon';
import styles from './UpdateBanner.module.css';

/** Announces a newer version of the app until the user dismisses it. */
export default observer(function UpdateBanner() {
  const { update } = useApp();
  if (!update.isAvailable || update.isDismissed) return null;
  return (
    <aside className={styles.banner} data-testid="app_update.banner">
      <span className={styles.tile}>
        <Icon name="up" size={22} />
      </span>
      <p className={styles.news}>
        <b>{translate('App-update-banner', update.latestVersion)}</b>
        {translate('App-update-title')}
      </p>
      <Button
        kind="pill"
        label={translate('Update')}
        onPress={() => void update.open()}
        className={styles.update}
        id="app_update.update"
      />
      <Button
        kind="round"
        icon="close"
        label={translate('Close')}
        onPress={() => update.dismiss()}
        className={styles.close}
        id="app_update.dismiss"
      />
    </aside>
  );
});
