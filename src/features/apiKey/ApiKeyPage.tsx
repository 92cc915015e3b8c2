import { observer } from 'mobx-react-lite';
import { CopyButton } from '../../controls/RowGroups';
import { showFailure } from '../../controls/showFailure';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { showAlert } from '../../ui/dialogs/showAlert';
import { LoadedPage } from '../../ui/frames/LoadedPage';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { Section } from '../../ui/rows/Section';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import { ApiKey } from './apiKey';
import styles from './apiKey.module.css';

const { help } = buildSettings;
const description = help && `${help}/api/api-description`;

/** Creates or revokes the key with which other software reads the account. */
export default observer(function ApiKeyPage() {
  const { access, oldCabinet, notices, platform } = useApp();
  const navigator = useNavigator();
  const apiKey = useHolder(() => new ApiKey(access.cabinet === 'old' ? oldCabinet : undefined));
  const { exists, key, shownKey, isMasked, isBusy } = apiKey;

  const request = async () => {
    try {
      await apiKey.request();
    } catch (failure) {
      return showFailure(notices, failure);
    }
    if (apiKey.isClosed) return;
    await showAlert(navigator, {
      title: translate('Your tocken'),
      text: translate('apiKey.once'),
      actions: [{ id: 'ok', label: translate('Ok') }],
    });
  };
  const accessSwitch = {
    value: exists,
    isBusy: isBusy && exists,
    isEnabled: exists && !isBusy,
    set: () => void apiKey.revoke().catch((failure: unknown) => showFailure(notices, failure)),
  };
  return (
    <LoadedPage title={translate('API integration')} source={apiKey.loading}>
      {() => (
        <div className={styles.page}>
          <Section look="card">
            <SwitchRow title={translate('Access to API')} bound={accessSwitch} id="apiKey.access" />
          </Section>
          {shownKey && (
            <div className={styles.key}>
              <h2>{translate('Api acess key:')}</h2>
              <code data-testid="apiKey.key">{shownKey}</code>
              <CopyButton text={key ?? ''} done={translate('apiKey.copied')} id="apiKey.copy" />
            </div>
          )}
          <div className={styles.actions}>
            <Button
              kind="text"
              icon="assets/icons/update.svg"
              label={translate(exists ? 'Update tocken' : 'Get tocken')}
              isBusy={isBusy}
              onPress={() => void request()}
              id="apiKey.request"
            />
            {key && isMasked && (
              <Button kind="text" label={translate('Show tocken')} onPress={() => apiKey.unmask()} id="apiKey.show" />
            )}
          </div>
          {description && (
            <p className={styles.about}>
              {translate('apiKey.description')}{' '}
              <Button
                kind="text"
                label={translate('apiKey.descriptionLink')}
                onPress={() => void platform.openOutside(description)}
                id="apiKey.description"
              />
            </p>
          )}
        </div>
      )}
    </LoadedPage>
  );
});
