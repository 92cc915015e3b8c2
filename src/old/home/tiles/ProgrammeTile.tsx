import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { BoilerIcons } from '../../../controls/old/BoilerReadings';
import { resetReaction, untilReset } from '../../../controls/old/resetReaction';
import type { HolderProps } from '../../../controls/old/showRecord';
import { programmeVariant } from '../../../core/model/old/heatingProgramme';
import { isKind } from '../../../core/model/old/kinds';
import { controlDeviceOf } from '../../../core/model/old/records/parse';
import {
  HeatingProgrammeRecord,
  ProgrammeRecord,
  SensorReactionRecord,
} from '../../../core/model/old/records/programmes';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { explain } from '../../../ui/basics/explain';
import { Icon } from '../../../ui/icons/Icon';
import { ConnectionScope } from '../../../ui/rows/ConnectionScope';
import { useServices } from '../../../ui/services';
import { circuitState } from './circuitState';
import { classicState } from './classicState';
import { ModeColumn } from './ModeColumn';
import styles from './ProgrammeTile.module.css';
import { TileButton } from './TileButton';
import type { TileItem } from './tileState';

/** The content of a programme's tile: its state, and what the user can change directly. */
export const ProgrammeTile = observer(function ProgrammeTile({ holder }: HolderProps) {
  const { record } = holder;
  if (!isKind(record, 'heating')) return <PlainTile holder={holder} />;
  return (
    <ConnectionScope isOnline={record.connectionStatus !== 0} isOwnSystem={false}>
      <HeatingTile holder={holder} />
    </ConnectionScope>
  );
});

const HeatingTile = observer(function HeatingTile({ holder }: HolderProps) {
  const { record, boiler: adapter } = holder;
  const heater = adapter?.record ?? controlDeviceOf(record);
  const isClassic = record instanceof HeatingProgrammeRecord && programmeVariant(record) === 'classic';
  const { hasModes, lines } = isClassic ? classicState(record, heater) : circuitState(record, heater);
  const filledLines = lines.filter((items) => items.length);
  return (
    <div className={styles.tile}>
      {hasModes && <ModeColumn holder={holder} />}
      {filledLines.length > 0 && (
        <div className={styles.lines}>
          {filledLines.map((items, at) => (
            <div key={at} className={styles.line} data-even={items.every(isReading) || undefined}>
              {items.map((item, at) => (
                <Item key={at} item={item} adapter={adapter} />
              ))}
            </div>
          ))}
        </div>
      )}
    </div>
  );
});

const isReading = ({ kind }: TileItem) => kind === 'reading';

function Item({ item, adapter }: { item: TileItem; adapter: ObjectHolder | undefined }) {
  if (item.kind === 'reading')
    return (
      <p className={styles.reading}>
        <b>{item.value}</b>
        <small>{item.label}</small>
      </p>
    );
  if (item.kind === 'boiler') return adapter && <BoilerIcons adapter={adapter} />;
  if (item.kind === 'flame')
    return (
      <span className={styles.flame} data-lit={item.isLit || undefined}>
        <Icon name={item.icon} size={50} />
      </span>
    );
  return item.kind === 'warning' ? <Warning {...item} /> : <p className={styles.text}>{item.text}</p>;
}

function Warning({ text, help }: Extract<TileItem, { kind: 'warning' }>) {
  const { navigator } = useServices();
  if (!help) return <p className={styles.warning}>{text}</p>;
  return (
    <Button className={styles.warning!} onPress={() => void explain(navigator, help)}>
      <Icon name="assets/icons/alarm.svg" />
      {text}
    </Button>
  );
}

/** Other programmes only show manual mode, or a button that resets their alarms. */
const PlainTile = observer(function PlainTile({ holder }: HolderProps) {
  const services = useServices();
  const { record } = holder;
  if (!(record instanceof ProgrammeRecord) || !record.isActive)
    return (
      <p className={styles.manual}>
        <Icon name="assets/icons/alarm.svg" size={50} />
        <span>{translate('Ручной режим')}</span>
      </p>
    );
  if (!(record instanceof SensorReactionRecord) || record.alarmDelay !== untilReset) return null;
  return (
    <TileButton
      holder={holder}
      label={translate('Reset alarms')}
      onPress={() => void resetReaction(services, record)}
      id="programme.resetAlarms"
    />
  );
});
