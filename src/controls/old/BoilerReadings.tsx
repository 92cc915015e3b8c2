import { observer } from 'mobx-react-lite';
import { readJsonPath } from '../../core/json/read';
import { BoilerAdapterRecord } from '../../core/model/old/records/devices';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { writeDecimal } from '../../ui/fields/number';
import { Icon } from '../../ui/icons/Icon';
import styles from './boiler.module.css';
import { isOutdated } from './boilerLink';

interface BoilerProps {
  adapter: ObjectHolder;
}

interface BoilerReadingsProps extends BoilerProps {
  /** For the head of a programme: the units follow the values. */
  isInProgramme?: boolean;
}

/** The current readings of a boiler, without missing values. */
export const BoilerReadings = observer(function BoilerReadings(props: BoilerReadingsProps) {
  const { record } = props.adapter;
  if (!(record instanceof BoilerAdapterRecord)) return null;
  const coolant = decimal(record.coolantTemperature);
  const hotWater = decimal(record.hotWaterTemperature);
  const pressure = decimal(record.pressure);
  const flow = decimal(record.hotWaterFlow);
  const modulation = readJsonPath(['state', 'flame_mode'], record.json, 'integer');
  const readings: [value: string | number | undefined, caption: string, unit?: string][] = props.isInProgramme
    ? [
        [coolant && `${coolant}°`, 'Coolant body'],
        [hotWater && `${hotWater}°`, 'DHW'],
        [pressure && `${pressure} ${translate('Bar')}`, 'Pressure'],
        [flow, 'DHW flow'],
        [modulation === undefined ? undefined : `${modulation}%`, 'Modulation'],
      ]
    : [
        [coolant, 'Coolant body', '°C'],
        [pressure, 'Pressure', translate('Bar')],
        [hotWater, 'DHW temp', '°C'],
        [flow, 'DHW flow', translate('l/min')],
        [modulation, 'Modulation', '%'],
      ];
  const knownReadings = readings.filter(([value]) => value !== undefined);
  if (!knownReadings.length) return null;
  return (
    <div className={styles.readings} data-stale={isOutdated(record) || undefined}>
      {knownReadings.map(([value, caption, unit]) => (
        <p key={caption} className={styles.reading}>
          <b>{value}</b>
          <small>{translate(caption)}</small>
          {unit && <small>{unit}</small>}
        </p>
      ))}
    </div>
  );
});

const decimal = (value: number | undefined) => (value === undefined ? undefined : writeDecimal(value));

const activityIcons = [
  ['flame', 'assets/icons/flame.svg', 'The burner is on'],
  ['channel_1', 'assets/icons/radiator.svg', 'The house is heated'],
  ['heat_water', 'assets/icons/faucet.svg', 'Water is heated'],
] as const;

/** The icons for burner, heating and hot water, none of them lit while the values are outdated. */
export const BoilerIcons = observer(function BoilerIcons({ adapter: { record } }: BoilerProps) {
  const areOutdated = isOutdated(record);
  return (
    <p className={styles.signs} data-stale={areOutdated || undefined}>
      {activityIcons.map(([key, icon, label]) => {
        const isLit = !areOutdated && readJsonPath(['state', key], record.json, 'integer') === 1;
        return (
          <span key={key} data-lit={isLit || undefined}>
            <Icon name={icon} size={30} label={isLit ? translate(label) : undefined} />
          </span>
        );
      })}
    </p>
  );
});
