import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import type { ItemHandler } from '../../../controls/settingsForm/form';
import type { AppUpdate } from '../../../core/api/appUpdate';
import { appVersion } from '../../../core/appVersion';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import type { Services } from '../../../ui/services';
import type { HiddenMenu } from '../hiddenMenu';
import styles from '../more.module.css';

export default ({ app }: Services, hidden: HiddenMenu): ItemHandler => ({
  value: () => (app.update.latestVersion ? '' : appVersion),
  description: () => (app.update.latestVersion ? translate('App-update-installed', appVersion) : undefined),
  trailing: () => <VersionBadge update={app.update} />,
  onPress: () => hidden.tap(),
});

/** Shows whether there is a newer version of the app. */
const VersionBadge = observer(function VersionBadge({ update }: { update: AppUpdate }) {
  useEffect(() => void update.check(), [update]);
  if (!update.latestVersion) return null;
  return update.isAvailable ? (
    <span className={styles.newer}>
      <Button
        kind="pill"
        icon="up"
        label={translate('App-update-available', update.latestVersion)}
        onPress={() => void update.open()}
        id="app_update.version"
      />
    </span>
  ) : (
    <span className={styles.latest} data-testid="app_update.latest">
      {translate('App-update-latest')}
    </span>
  );
});
