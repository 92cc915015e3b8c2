import { observer } from 'mobx-react-lite';
import { BoilerAdapterRecord, DeviceRecord } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { stateTextColour } from '../../../core/model/old/stateColours';
import { useApp } from '../../../ui/appContext';
import styles from './MainValue.module.css';
import { PowerLevel } from './PowerLevel';
import { textOnState } from './textOnState';

/** Whether the object is a sensor with a reading. A boiler's readings have a card of their own. */
export const hasMainValue = (record: ObjectRecord): boolean =>
  record instanceof DeviceRecord && !(record instanceof BoilerAdapterRecord) && record.value !== undefined;

interface MainValueProps {
  record: ObjectRecord;
  /** The battery level of a radio device, from 1 to 4. */
  battery?: number;
}

/** The reading of a sensor in large letters on the colour of its state. */
export const MainValue = observer(function MainValue({ record, battery }: MainValueProps) {
  const { isDark } = useApp().theme;
  const colour = stateTextColour(record, isDark);
  return (
    <div className={styles.value} style={{ background: colour, color: textOnState(colour) }}>
      <PowerLevel level={battery} />
      <span>{record.stateName.trim()}</span>
    </div>
  );
});
