import { observer } from 'mobx-react-lite';
import type { SystemRecord } from '../../core/model/old/records/systems';
import styles from './ControllerRow.module.css';
import { LinkIcon } from './LinkIcon';
import { RecordRow } from './RecordRow';

interface ControllerRowProps {
  record: SystemRecord;
  onPress: () => void;
}

const gsmFirstMode = 3;

/** A controller of the old cabinet, with the links that it may use to reach the cloud. */
export const ControllerRow = observer(function ControllerRow({ record, onPress }: ControllerRowProps) {
  const order = record.cloudMode === gsmFirstMode ? (['gsm', 'wifi'] as const) : (['wifi', 'gsm'] as const);
  const links = order.filter((link) => record.mayUse(link) && record.connectionBy(link).isOnline !== undefined);
  const icons = links.map((link) => {
    const { isOnline = false, level } = record.connectionBy(link);
    return <LinkIcon key={link} link={link} isOnline={isOnline} level={level} />;
  });
  return (
    <RecordRow
      record={record}
      trailing={icons.length > 0 && <span className={styles.links}>{icons}</span>}
      onPress={onPress}
    />
  );
});
