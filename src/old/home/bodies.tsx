import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import type { HolderProps } from '../../controls/old/showRecord';
import { isKind, type KindName } from '../../core/model/old/kinds';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { translate } from '../../core/texts/translate';
import { lazy } from '../../ui/navigation/lazy';
import { useServices } from '../../ui/services';
import styles from './bodies.module.css';
import { LinksBody } from './LinksBody';
import { TileButton } from './tiles/TileButton';
import { valueLine, valuePair } from './values';

/** The middle part of a favourite's tile. */
interface Body {
  View?: ComponentType<HolderProps>;
  /** The height in pixels, whatever the content. */
  height: number;
  /** Whether the tile takes a whole row. */
  isFullWidth?: boolean;
}

const usualHeight = 55;

/** Needs no placeholder, since the tile already has its height. */
const lazyBody = (load: () => Promise<ComponentType<HolderProps>>) =>
  lazy(
    async () => ({ default: await load() }),
    () => null,
  );

const Line = observer(function Line({ holder }: HolderProps) {
  return <p className={styles.line}>{valueLine(holder.record)}</p>;
});

const Pair = observer(function Pair({ holder }: HolderProps) {
  return (
    <dl className={styles.pair}>
      {valuePair(holder.record).map(({ caption, value }) => (
        <div key={caption}>
          <dt>{caption}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
});

const PhotoButton = observer(function PhotoButton({ holder }: HolderProps) {
  const { app } = useServices();
  const shoot = async () => {
    if (await holder.change({}, 'photo_from_3x_camera', {}))
      app.notices.show({ title: translate('Command sended'), tone: 'success' });
  };
  return (
    <TileButton
      holder={holder}
      label={translate('Make a photo')}
      onPress={() => void shoot()}
      id={`camera.${holder.id}.photo`}
    />
  );
});

const halfWidth = (View: ComponentType<HolderProps>, height = usualHeight): Body => ({ View, height });
const fullWidth = (View: ComponentType<HolderProps>, height = usualHeight): Body => ({
  View,
  height,
  isFullWidth: true,
});

const Output = lazyBody(async () => (await import('./tiles/OutputTile')).OutputTile);
const Radio = lazyBody(async () => (await import('./tiles/RadioTile')).RadioTile);
const Meter = lazyBody(async () => (await import('./tiles/MeterTile')).MeterTile);
const Boiler = lazyBody(async () => {
  const { BoilerTile } = await import('./tiles/BoilerTile');
  return ({ holder }) => <BoilerTile adapter={holder} />;
});
const Programme = lazyBody(async () => (await import('./tiles/ProgrammeTile')).ProgrammeTile);
const Guard = lazyBody(async () => (await import('./tiles/GuardTile')).GuardTile);
const Phones = lazyBody(async () => (await import('./tiles/PhonesTile')).PhonesTile);

const bodies: readonly (readonly [kinds: readonly KindName[], Body])[] = [
  [['actuator', 'drive'], halfWidth(Output)],
  [['loraAdapter'], halfWidth(Radio)],
  [['counter'], fullWidth(Meter)],
  [['boilerAdapter'], fullWidth(Boiler, 110)],
  [['camera'], halfWidth(PhotoButton)],
  [['climateSensor', 'batterySensor', 'analogSensor', 'carbonMonoxideSensor', 'measuringBlock'], halfWidth(Line)],
  [['thermostat', 'modbusThermostat', 'keyFob'], halfWidth(Line)],
  [['pwmAdapter', 'voltageAdapter', 'mixerDrive'], fullWidth(Pair, 60)],
  [['system14720', 'system14721', 'system14722', 'system14723', 'system14725', 'system14726'], halfWidth(LinksBody)],
  [['heating'], fullWidth(Programme, 209)],
  [['schedule', 'sensorReaction'], halfWidth(Programme)],
  [['security'], halfWidth(Guard)],
  [['notification'], halfWidth(Phones)],
];

const emptyBody: Body = { height: usualHeight };

export const bodyOf = (record: ObjectRecord): Body =>
  bodies.find(([kinds]) => kinds.some((kind) => isKind(record, kind)))?.[1] ?? emptyBody;
