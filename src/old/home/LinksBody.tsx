import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { LinkIcon } from '../../controls/old/LinkIcon';
import type { HolderProps } from '../../controls/old/showRecord';
import { isKind } from '../../core/model/old/kinds';
import { GsmLinkRecord, SystemRecord } from '../../core/model/old/records/systems';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { StatusDot } from '../../ui/basics/StatusDot';
import { Icon } from '../../ui/icons/Icon';
import { ConnectionScope, useLock } from '../../ui/rows/ConnectionScope';
import { wordWidth } from '../../ui/theme/textWidth';
import styles from './LinksBody.module.css';

/** Models whose links always have the same order. */
const fixedOrderModels = ['system14720', 'system14721'] as const;
/** Models that hide the balance while they have no GSM signal. */
const liveBalanceModels = ['system14725', 'system14726'] as const;

/** The content of a controller's tile: its links to the cloud, and the balance of its SIM card. */
export const LinksBody = observer(function LinksBody({ holder }: HolderProps) {
  const { record } = holder;
  if (!(record instanceof SystemRecord)) return null;
  const hasFixedOrder = fixedOrderModels.some((model) => isKind(record, model));
  const beginsWithGsm = !hasFixedOrder && record.triesGsmFirst;
  const order = beginsWithGsm ? (['gsm', 'wifi'] as const) : (['wifi', 'gsm'] as const);
  const linkTypes = order.filter((type) =>
    record.links.some((link) => link instanceof GsmLinkRecord === (type === 'gsm')),
  );
  return (
    <ConnectionScope isOnline={record.connectionStatus !== 0} isOwnSystem>
      <div className={styles.body}>
        <div className={styles.links}>
          {linkTypes.map((type) => {
            const { isOnline = false, isInUse, level } = record.connectionBy(type);
            return (
              <span key={type} className={styles.link} data-testid={`links.${holder.id}.${type}`}>
                <LinkIcon link={type} isOnline={false} level={level} />
                {isInUse && <StatusDot state={isOnline ? 'online' : 'offline'} />}
              </span>
            );
          })}
        </div>
        <Balance holder={holder} record={record} />
      </div>
    </ConnectionScope>
  );
});

const Balance = observer(function Balance({ holder, record }: { holder: ObjectHolder; record: SystemRecord }) {
  const { notices } = useApp();
  const lock = useLock({ needsConnection: true });
  const sim = record.links.find((link) => link instanceof GsmLinkRecord);
  if (!sim) return null;
  const { balance } = sim;
  const hasSignal = (record.connectionBy('gsm').level ?? 0) > 0;
  const showsOldBalance = !!balance && !liveBalanceModels.some((model) => isKind(record, model));
  if (!hasSignal && !showsOldBalance) return null;

  const requestBalance = async () => {
    if (lock) return lock.explain?.();
    if (await holder.change({}, 'send_command_to_3x_system', { command: 'balance' }))
      notices.show({ title: translate('Balance update command sended'), tone: 'success' });
  };
  const label = translate('Update SIM-card balance');
  const button = (
    <Button
      className={styles.update!}
      aria-label={label}
      onPress={() => void requestBalance()}
      data-testid={`links.${holder.id}.balance`}
    >
      {!balance && <span>{label}</span>}
      <Icon name="assets/icons/update.svg" size={17} />
    </Button>
  );
  if (!balance) return button;
  return (
    <div className={styles.balance}>
      <p style={{ '--em': wordWidth(balance, 400, 'Dezoru') }}>{balance}</p>
      {button}
    </div>
  );
});
