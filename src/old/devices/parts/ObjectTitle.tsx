import { observer } from 'mobx-react-lite';
import { deviceShortAddress } from '../../../core/model/old/deviceAddress';
import { isKind, kindCodeOf, objectIcon } from '../../../core/model/old/kinds';
import { DeviceRecord, interfaceGroups } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { Icon } from '../../../ui/icons/Icon';
import { useHeading } from '../../../ui/navigation/page';
import styles from './ObjectTitle.module.css';

interface ObjectTitleProps {
  record: ObjectRecord;
  name: string;
}

/** An object's icon, name and address, for the bar of its page. A long title scrolls by itself. */
export const ObjectTitle = observer(function ObjectTitle({ record, name }: ObjectTitleProps) {
  useHeading(name);
  const icon = objectIcon(record);
  return (
    <h1 className={styles.title}>
      {icon && <Icon name={icon} size={25} />}
      <span ref={measure} className={styles.frame}>
        <span>{[name, addressOf(record)].filter(Boolean).join('    ')}</span>
      </span>
    </h1>
  );
});

/** Tells the styles how much of the text is hidden. */
function measure(frame: HTMLElement | null): void {
  if (!frame) return;
  const hiddenWidth = (frame.firstElementChild as HTMLElement).offsetWidth - frame.clientWidth;
  frame.style.setProperty('--hidden', `${hiddenWidth}px`);
  frame.toggleAttribute('data-long', hiddenWidth > 0);
}

/** The types of sensors and meters that have an address only on the wired bus. */
const wiredTypes = [416, 417, 714, 737, 738, 1441, 1473, 1537, 1665, 1697, 1761, 1857];
const wiredRelay = 6946;
const thermometer = 1889;
const addressedKinds = ['mixer', 'thermostat', 'modbusThermostat', 'measuringBlock'] as const;

function addressOf(record: ObjectRecord): string | undefined {
  if (!(record instanceof DeviceRecord)) return undefined;
  const type = kindCodeOf(record) ?? 0;
  const { interfaceGroup: group } = record;
  const hasAddress =
    type === wiredRelay ||
    (wiredTypes.includes(type) && group === interfaceGroups.wired) ||
    (type === thermometer && group === interfaceGroups.radio) ||
    addressedKinds.some((kind) => isKind(record, kind));
  return hasAddress ? deviceShortAddress(record) : undefined;
}
