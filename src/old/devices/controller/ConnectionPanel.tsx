import { observer } from 'mobx-react-lite';
import { LinkIcon } from '../../../controls/old/LinkIcon';
import type { HolderProps } from '../../../controls/old/showRecord';
import { isJsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { momentAt } from '../../../core/model/moments';
import { isKind, kindCodeOf } from '../../../core/model/old/kinds';
import { codeColour } from '../../../core/model/old/stateColours';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import type { Help } from '../../../ui/basics/explain';
import { HelpButton } from '../../../ui/basics/HelpButton';
import { StatusDot } from '../../../ui/basics/StatusDot';
import { showAlert } from '../../../ui/dialogs/showAlert';
import { Icon } from '../../../ui/icons/Icon';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { StateBanner } from '../../../ui/states/StateBanner';
import { sendOrder } from './changes';
import { momentText } from './clock';
import styles from './ConnectionPanel.module.css';
import GsmPage from './GsmPage';
import { gsmRowHelp, offlineHelp, wifiHelp } from './hints';
import { hasNeverConnected, systemOf, useLink } from './system';
import { WifiAssistant } from './WifiAssistant';
import WifiPage from './WifiPage';

/** A controller's connection to the cloud, with help if there is none. */
export const ConnectionPanel = observer(function ConnectionPanel({ holder }: HolderProps) {
  const system = systemOf(holder);
  return (
    <>
      <ConnectionHead holder={holder} />
      {hasNeverConnected(system) ? <FirstConnection holder={holder} /> : <Links holder={holder} />}
      {isKind(system, 'system14720') && system.connectionStatus !== 1 && (
        <WifiAssistant system={system} text={translate('wifi_connection_use_master')} />
      )}
    </>
  );
});

const onlineState = 5;
const offlineState = 14;

const ConnectionHead = observer(function ConnectionHead({ holder }: HolderProps) {
  const { theme } = useApp();
  const system = systemOf(holder);
  const isOnline = !!system.connectionStatus;
  const help = system.connectionStatus === 0 && !hasNeverConnected(system) ? offlineHelp(system) : undefined;
  const label = system.stateName.trim() || translate(isOnline ? 'Online' : 'controller.offline');
  return (
    <div className={styles.head} data-light={(!isOnline && !theme.isDark) || undefined} data-testid="controller.state">
      <StateBanner label={label} colour={codeColour(isOnline ? onlineState : offlineState, theme.isDark)} />
      {help && (
        <span className={styles.help}>
          <HelpButton help={help} />
        </span>
      )}
    </div>
  );
});

/** Help for a controller that has never connected to the cloud. */
const FirstConnection = observer(function FirstConnection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const title = translate('system_connection_manual');
  const text = `1. ${translate('controller.first.internet')}\n2. ${translate('controller.first.cloud')}`;
  const showPoints = () =>
    void showAlert(navigator, { title, text, actions: [{ id: 'close', label: translate('Close') }] });
  return (
    <>
      <div className={styles.firstConnection}>
        <Icon name="qelvo-icon-cloud-slash" size={130} />
        <p>{translate('no_system_connection')}</p>
      </div>
      <Section look="card">
        <Row title={title} isAction onPress={showPoints} hidesChevron id="controller.manual" />
      </Section>
      <WifiAssistant system={systemOf(holder)} text={translate('no_system_connection_use_master')} />
    </>
  );
});

const Links = observer(function Links({ holder }: HolderProps) {
  const navigator = useNavigator();
  const system = systemOf(holder);
  const wifi = useLink(holder, 'wifi');
  const gsm = useLink(holder, 'gsm');
  const lastConnection = lastConnectionText(holder);

  const rows = [];
  if (wifi.link && (system.mayUse('wifi') || !isKind(wifi.link, 'wifiModule')))
    rows.push(
      <LinkRow
        key="wifi"
        type="wifi"
        holder={holder}
        name={wifi.link.network}
        alwaysHasSignal={isKind(wifi.link, 'wifiModule')}
        help={wifiHelp()}
        onPress={wifi.holder && (() => void navigator.push(WifiPage, { holder }))}
      />,
    );
  if (gsm.link)
    rows.push(
      <LinkRow
        key="gsm"
        type="gsm"
        holder={holder}
        name={gsm.link.operator ?? readJsonPath(['info', 'operator'], gsm.link.json, 'text')}
        alwaysHasSignal
        help={gsmRowHelp(system)}
        onPress={gsm.holder && (() => void navigator.push(GsmPage, { holder }))}
      />,
    );
  if (hasEthernet(holder))
    rows.push(
      <Row
        key="cable"
        title="Ethernet"
        leading={
          <span className={styles.reported}>
            <StatusDot state={system.connectionStatus === 1 ? 'online' : 'offline'} />
          </span>
        }
        trailing={<Icon name="assets/icons/ethernet.svg" />}
        id="link.cable"
      />,
    );
  // The link that the controller tries first stands on top.
  if (system.triesGsmFirst) rows.reverse();

  const hasSim = gsm.link && !isKind(gsm.link, 'gsmModule') && system.connectionBy('gsm').level !== 0;
  return (
    <>
      {lastConnection && (
        <p className={styles.lastConnection}>{`${translate('Last connection time')}: ${lastConnection}`}</p>
      )}
      {rows.length > 0 && (
        <Section title={translate('Connection')} look="card">
          {rows}
        </Section>
      )}
      {hasSim && <BalanceSection holder={holder} balance={gsm.link?.balance} />}
    </>
  );
});

const ethernetModule = 32706;

function hasEthernet(holder: ObjectHolder): boolean {
  const links = holder.valueAt('system_connection') ?? holder.valueAt('connection');
  return Array.isArray(links) && links.some((json) => isJsonMap(json) && kindCodeOf({ json }) === ethernetModule);
}

/** When the controller last connected to the cloud, and how long ago. */
function lastConnectionText(holder: ObjectHolder): string {
  const delta = holder.valueAt('system_connection_delta');
  const time = momentAt('system_connection_time', holder.record.json);
  return [delta, time !== undefined && momentText(time / 1000)].filter(Boolean).join(', ');
}

/** The last balance of the controller's SIM card, with a command that requests it again. */
const BalanceSection = observer(function BalanceSection({ holder, balance }: HolderProps & { balance?: string }) {
  const { notices } = useApp();
  return (
    <Section title={balance ? translate('Last message from GSM operator') : undefined} look="card">
      {balance && <Row title={<span className={styles.message}>{balance}</span>} id="controller.message" />}
      <Row
        title={translate('Update balance')}
        isAction
        leading={
          <span className={styles.link}>
            <Icon name="assets/icons/update.svg" size={17} />
          </span>
        }
        hidesChevron
        needsConnection
        onPress={() => sendOrder(holder, notices, 'balance')}
        id="controller.balance"
      />
    </Section>
  );
});

interface LinkRowProps extends HolderProps {
  type: 'wifi' | 'gsm';
  /** The name of the Wi-Fi network or the mobile operator. */
  name?: string;
  /** Whether the signal is shown even while the link isn't in use. */
  alwaysHasSignal: boolean;
  help: Help;
  onPress?: () => void;
}

const LinkRow = observer(function LinkRow({ type, holder, name, alwaysHasSignal, help, onPress }: LinkRowProps) {
  const { isOnline = false, isInUse = true, level } = systemOf(holder).connectionBy(type);
  const hasSignal = isInUse || alwaysHasSignal;
  const state = !isInUse ? 'inactive' : isOnline ? 'online' : 'offline';
  return (
    <Row
      title={
        <span className={isInUse ? styles.reported : styles.unused}>{name || { wifi: 'Wi-Fi', gsm: 'GSM' }[type]}</span>
      }
      value={!hasSignal && translate('Not connected')}
      leading={
        <span className={styles.reported}>
          <StatusDot state={state} label={translate(isOnline ? 'Online' : 'controller.offline')} />
        </span>
      }
      trailing={
        hasSignal && (
          <span className={styles.signal}>
            <span className={styles.reported}>
              <LinkIcon link={type} isOnline={isOnline} level={level} />
            </span>
            {!isOnline && <HelpButton help={help} />}
          </span>
        )
      }
      onPress={onPress}
      id={`link.${type}`}
    />
  );
});
