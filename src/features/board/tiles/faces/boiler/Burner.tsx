import { observer } from 'mobx-react-lite';
import { liveNumber } from '../../../../../core/catalog/binding/metrics';
import { objectError, objectStatus } from '../../../../../core/catalog/binding/status';
import { catalogText } from '../../../../../core/texts/catalogTexts';
import { ModeIcons } from '../../ModeIcons';
import { boilerBurner, boilerHeatingGauge, boilerModes, boilerModulation, boilerTemperature } from '../../presets';
import { Ring } from '../../Ring';
import { useTile } from '../../tile';
import { FaceRow, StatusFrame, ValueBlock, ValueRow, ValueText } from '../../values';
import styles from './Burner.module.css';

/** The burner's readings, or the error that has stopped it. */
export const Burner = observer(function Burner({ preset }: { preset: number }) {
  const { object } = useTile();
  return (
    <StatusFrame>
      <FaceRow>
        {objectError(object).isActive ? (
          <Failure hasText={![boilerBurner, boilerModes].includes(preset)} />
        ) : (
          <Readings preset={preset} />
        )}
      </FaceRow>
    </StatusFrame>
  );
});

const Failure = observer(function Failure({ hasText }: { hasText: boolean }) {
  const { object, rows } = useTile();
  const { code, description } = objectError(object);
  return (
    <div className={styles.failure} data-tall={rows > 1 || undefined}>
      <strong>{code}</strong>
      {hasText && <p>{description}</p>}
    </div>
  );
});

const Readings = observer(function Readings({ preset }: { preset: number }) {
  const { object } = useTile();
  const isOffline = objectStatus(object).name === 'noConnection';
  const isBurning = object.valueAt('dashboard.burner.is_active') === true;
  const read = (path: string, decimals = 1) => liveNumber(object, `dashboard.${path}`)?.toFixed(decimals);
  const temperature = (
    <ValueBlock
      value={read('heating.temperature')}
      unit="°C"
      size={22}
      caption={catalogText('overview.coolantTemperature')}
    />
  );
  const modulation = (
    <ValueBlock value={read('burner.modulation', 0)} unit="%" size={22} caption={catalogText('app.modulation')} />
  );
  switch (preset) {
    case boilerBurner:
      return (
        <>
          <ModeIcons size={28} onlyIcon="flame" />
          <p className={styles.word}>{isOffline ? '—' : catalogText(isBurning ? 'app.modeOn' : 'app.modeOff')}</p>
        </>
      );
    case boilerModes:
      return <ModeIcons size={28} />;
    case boilerTemperature:
      return (
        <>
          {temperature}
          <ModeIcons size={28} />
        </>
      );
    case boilerModulation:
      return (
        <ValueRow>
          {temperature}
          {modulation}
        </ValueRow>
      );
  }
  const pressure = (
    <ValueBlock
      value={read('heating.pressure')}
      unit={catalogText('units.bar')}
      size={22}
      caption={catalogText('overview.pressure')}
    />
  );
  return (
    <>
      <div className={styles.gauge}>
        <Ring percent={liveNumber(object, 'dashboard.heating.temperature')}>
          <ValueText value={read('heating.temperature', 0)} unit="°" size={22} isCentred />
        </Ring>
      </div>
      <div className={styles.grid}>
        {preset !== boilerHeatingGauge && (
          <>
            <ValueBlock value={read('dhw.temperature')} unit="°C" size={22} caption={catalogText('app.dhwShort')} />
            <ValueBlock
              value={read('dhw.consumption')}
              unit={catalogText('units.literPerMinute')}
              size={22}
              caption={catalogText('overview.dhwConsumption')}
            />
          </>
        )}
        {pressure}
        {modulation}
      </div>
    </>
  );
});
