import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import styles from '../../../controls/old/boiler.module.css';
import { isBoilerLost, isOutdated, lostLinkHelp } from '../../../controls/old/boilerLink';
import { BoilerIcons } from '../../../controls/old/BoilerReadings';
import { readJsonPath } from '../../../core/json/read';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { explain } from '../../../ui/basics/explain';
import { writeDecimal } from '../../../ui/fields/number';
import { Icon } from '../../../ui/icons/Icon';
import { useServices } from '../../../ui/services';
import { textWidth } from '../../../ui/theme/textWidth';

/** The content of a boiler adapter's tile: the boiler's values, or an alarm if the boiler can't be reached. */
export const BoilerTile = observer(function BoilerTile({ adapter }: { adapter: ObjectHolder }) {
  const { navigator } = useServices();
  const { record } = adapter;
  if (!(record instanceof BoilerAdapterRecord)) return null;
  const readInteger = (...keys: string[]) => readJsonPath(keys, record.json, 'integer');
  const isUsed = readInteger('state', 'block_local_id') !== undefined;
  const usedNote = isUsed && <small className={styles.used}>{translate('Used')}</small>;

  if (isBoilerLost(record)) {
    const help = lostLinkHelp(record);
    return (
      <div className={styles.tile}>
        <Button className={styles.alarm!} aria-label={help.title} onPress={() => void explain(navigator, help)}>
          <Icon name="assets/icons/alarm.svg" size={50} />
        </Button>
        {usedNote}
      </div>
    );
  }

  const { coolantTemperature, hotWaterTemperature, pressure, errorStatus, errorCode } = record;
  const modulation = readInteger('state', 'flame_mode');
  const readings = [
    ['Coolant', coolantTemperature === undefined ? undefined : `${coolantTemperature.toFixed(1)}°`],
    ['DHW', hotWaterTemperature === undefined ? undefined : `${hotWaterTemperature.toFixed(1)}°`],
    ['Pressure', pressure === undefined ? undefined : `${writeDecimal(pressure)} ${translate('Bar')}`],
    ['Error', errorStatus === 1 ? (errorCode ?? '--') : undefined],
    ['Modulation', modulation === undefined ? undefined : `${modulation}%`],
  ] as const;
  const knownReadings = readings
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => ({ name, value, caption: translate(name) }));
  const widestCaption = Math.max(1, ...knownReadings.map(({ caption }) => textWidth(caption, 400, 'Dezoru'))) + 0.1;
  return (
    <div className={styles.tile} data-stale={isOutdated(record) || undefined}>
      <div className={styles.cells} style={{ '--em': widestCaption }}>
        {knownReadings.map(({ name, value, caption }) => (
          <p key={name} className={styles.cell} data-alarm={name === 'Error' || undefined}>
            <b>{value}</b>
            <small>{caption}</small>
          </p>
        ))}
      </div>
      <BoilerIcons adapter={adapter} />
      {usedNote}
    </div>
  );
});
