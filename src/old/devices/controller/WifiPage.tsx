import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { CopyButton } from '../../../controls/RowGroups';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { Icon } from '../../../ui/icons/Icon';
import { PullToRefresh } from '../../../ui/lists/PullToRefresh';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { useLock } from '../../../ui/rows/ConnectionScope';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { RecordScope } from '../parts/RecordScope';
import { sendOrder, setNetwork } from './changes';
import styles from './controller.module.css';
import { NetworkPage } from './NetworkPage';
import { hasWifi, systemOf, useLink } from './system';
import { WifiAssistant } from './WifiAssistant';

/** The Wi-Fi network that a controller uses, and the networks in its range. */
export default observer(function WifiPage({ holder }: HolderProps) {
  return (
    <RecordScope holder={holder}>
      <Page holder={holder} />
    </RecordScope>
  );
});

const Page = observer(function Page({ holder }: HolderProps) {
  const { navigator } = useServices();
  const { holder: wifi, link } = useLink(holder, 'wifi');
  const system = systemOf(holder);
  const macAddress = holder.valueAt('info.info_mac');
  const address = typeof macAddress === 'string' && macAddress.toUpperCase();

  const askForPassword = (name: string) => {
    const currentPassword = name === link?.network ? link.password : undefined;
    const join = async (password: string) => !wifi || setNetwork(wifi, name, password);
    void navigator.push(NetworkPage, { name, currentPassword, join });
  };
  return (
    <PageFrame bar={<TitleBar title={translate('Wi-Fi')} action={wifi && <RefreshButton holder={wifi} />} />}>
      <PullToRefresh onRefresh={() => holder.reloadForUser()}>
        <div className={styles.page}>
          <Section look="card" footer={translate('Current Wi-Fi network')}>
            <Row
              title={link?.network ?? '----'}
              leading={
                <span className={styles.mark}>
                  <Icon name="check" size={20} />
                </span>
              }
              id="wifi.current"
            />
          </Section>
          {address && (
            <Section title="MAC" look="card">
              <Row
                title={address}
                trailing={<CopyButton isSmall text={address} done={translate('MAC copied')} id="wifi.mac.copy" />}
                id="wifi.mac"
              />
            </Section>
          )}
          <Section title={translate('Networks')} look="card" footer={translate('List of Wi-Fi networks in range')}>
            {link?.networks.map((name, at) => (
              <Row
                key={at}
                title={name || '----'}
                isDisabled={!name}
                onPress={name ? () => askForPassword(name) : undefined}
                id={`wifi.network.${at}`}
              />
            ))}
          </Section>
          {hasWifi(system) && <WifiAssistant system={system} text={translate('no_system_connection_use_master')} />}
        </div>
      </PullToRefresh>
    </PageFrame>
  );
});

/** Makes the controller search for networks again. */
const RefreshButton = observer(function RefreshButton({ holder }: HolderProps) {
  const { app } = useServices();
  const lock = useLock({ needsConnection: true });
  const refresh = () => (lock ? lock.explain?.() : void sendOrder(holder, app.notices, 'update_networks'));
  return <Button kind="text" label={translate('Refresh')} onPress={refresh} id="wifi.refresh" />;
});
