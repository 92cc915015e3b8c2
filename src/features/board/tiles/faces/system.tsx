import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { refreshBalance, balanceKey } from '../../../../controls/BalanceButton';
import { mayCommand } from '../../../../controls/commands';
import { cloudIndicator, linkState } from '../../../../controls/indicators';
import { enabledLinks, isLinkUp, type Link } from '../../../../core/catalog/binding/facts';
import { objectStatus } from '../../../../core/catalog/binding/status';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { translate } from '../../../../core/texts/translate';
import { useApp } from '../../../../ui/appContext';
import { Icon } from '../../../../ui/icons/Icon';
import { CommandOutline } from '../../../../ui/motion/CommandOutline';
import { controlScale, useTileTextScale } from '../look';
import { systemBalance, systemCloud, systemFreshBalance, systemLinks, systemMessages } from '../presets';
import { parseSimBalance, writeMoney } from '../simBalance';
import { type Face, type TileView, useTile } from '../tile';
import { StatusFrame, ValueText } from '../values';
import styles from './system.module.css';

/** A controller: its connection to the cloud, its links, and the balance of its SIM card. */
const SystemFace = observer(function SystemFace({ object, preset }: TileView) {
  const { isActive, label } = cloudIndicator(object);
  const state = isActive ? 'online' : objectStatus(object).name === 'noConnection' ? 'offline' : 'troubled';
  return (
    <div className={styles.face} data-state={state}>
      <StatusFrame status={label}>{bodies[preset.id]}</StatusFrame>
    </div>
  );
});

export const face: Face = { View: SystemFace, isPlain: true };

const Cloud = observer(function Cloud() {
  const { icon, isActive } = cloudIndicator(useTile().object);
  return (
    <div className={styles.cloud}>
      <span className={styles.sign} data-lost={!isActive || undefined}>
        <Icon name={icon} size={28} />
      </span>
      <p>{translate('Account connection')}</p>
    </div>
  );
});

const Links = observer(function Links() {
  const { object } = useTile();
  return (
    <ul className={styles.body}>
      {enabledLinks(object).map((link) => (
        <LinkBlock key={link} link={link} />
      ))}
    </ul>
  );
});

const LinkBlock = observer(function LinkBlock({ link }: { link: Link }) {
  const { isConnected, bars } = linkState(useTile().object, link);
  const sign = isConnected ? `signal-${Math.max(bars, 1)}` : 'no-signal';
  return (
    <li className={styles.link} data-lost={!isConnected || undefined}>
      <span className={styles.sign} data-testid={`tile.system.${link}`}>
        <Icon name={`qci-${link}-${sign}`} size={30} />
      </span>
      <div>
        <strong>{catalogText(`global.${link}`)}</strong>
        <p>{catalogText(`controllers.widgets.system.${isConnected ? 'connectedMedium' : 'noConnection'}`)}</p>
      </div>
    </li>
  );
});

const messageOf = (object: CloudObject) => object.valueAt('network.gsm.last_message');

const Balance = observer(function Balance({ canRefresh }: { canRefresh?: boolean }) {
  const { object } = useTile();
  const balance = parseSimBalance(messageOf(object));
  const operator = object.valueAt('network.gsm.name');
  return (
    <div className={styles.body}>
      <div className={styles.balance} data-testid="tile.system.balance">
        <ValueText value={balance === undefined ? undefined : writeMoney(balance)} unit="₽" />
        <p>
          {catalogText('app.simBalance')} · {typeof operator === 'string' && operator ? operator : '—'}
        </p>
      </div>
      {canRefresh && <Refresh />}
    </div>
  );
});

/** Asks the operator for the balance. Hidden while the SIM card isn't connected. */
const Refresh = observer(function Refresh() {
  const { object } = useTile();
  const { notices } = useApp();
  const state = object.valueAt('network.gsm.state');
  if (typeof state === 'number' && !isLinkUp('gsm', state)) return null;
  return (
    <CommandOutline isAround isBusy={object.isPathPending(balanceKey)} hasFailed={object.hasPathFailed(balanceKey)}>
      <Button
        className={styles.refresh!}
        onPress={() => mayCommand(object, notices, { key: balanceKey }) && void refreshBalance(object, notices)}
        aria-label={catalogText('app.balanceRefresh')}
        data-testid="object.balance-refresh"
      >
        <Icon name="qelvo-icon-rotate" size={15} />
      </Button>
    </CommandOutline>
  );
});

/** The balance, and the operator's last message. */
const Messages = observer(function Messages() {
  const { object, height } = useTile();
  const textScale = useTileTextScale();
  const message = object.valueAt('gsm.sms.text') ?? messageOf(object);
  // The height that the lines above and the padding leave.
  const messageHeight = height - 45 - 50 * textScale - 78 * controlScale(textScale);
  const lines = Math.max(1, Math.floor(messageHeight / (12 * 1.4 * textScale)));
  return (
    <>
      <Balance />
      <div className={styles.message}>
        <div className={styles.about}>
          <strong>{catalogText('app.smsReply')}</strong>
          <Refresh />
        </div>
        <p style={{ '--lines': lines }} data-testid="tile.system.sms">
          {typeof message === 'string' && message ? message : '—'}
        </p>
      </div>
    </>
  );
});

const bodies: Readonly<Record<number, ReactNode>> = {
  [systemCloud]: <Cloud />,
  [systemMessages]: <Messages />,
  [systemBalance]: <Balance />,
  [systemLinks]: <Links />,
  [systemFreshBalance]: <Balance canRefresh />,
};
