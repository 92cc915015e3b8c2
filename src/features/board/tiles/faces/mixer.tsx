import { observer } from 'mobx-react-lite';
import { liveNumber, numberAt } from '../../../../core/catalog/binding/metrics';
import { objectStatus } from '../../../../core/catalog/binding/status';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { mixerBrief, mixerRow, mixerRowChart } from '../presets';
import type { Face, TileView } from '../tile';
import { FaceRow, StatusFrame, ValueBlock, ValueRow, writeValue } from '../values';
import styles from './mixer.module.css';

/** A mixer: the temperature of its water, the target, and how far it is open. */
const MixerFace = observer(function MixerFace({ object, preset, widget }: TileView) {
  const { name = '' } = objectStatus(object);
  const isRegulating = name !== 'noConnection' && name !== 'emergencyMode';
  if (!isRegulating) return <StatusFrame />;

  const actual = liveNumber(object, 'dashboard.coolant.value')?.toFixed(1);
  const target = numberAt(object, 'settings.coolant.setpoint')?.toFixed(1);
  const opening = liveNumber(object, 'dashboard.voltage.output')?.toFixed(0);
  const targetCaption = catalogText('controllers.widgets.circuit.target');
  const openingCaption = catalogText('app.mixerOpening');
  const coolant = (caption: string, size: number) => (
    <ValueBlock value={actual} unit="°C" size={size} caption={caption} />
  );

  let values;
  if (preset.id === mixerBrief) {
    const openingText = widget.hasVoltage ? ` · ${writeValue(opening)}%` : '';
    values = coolant(`${targetCaption} ${writeValue(target)}°${openingText}`, 28);
  } else if (preset.id === mixerRow || preset.id === mixerRowChart) {
    values = (
      <ValueRow>
        {coolant(catalogText('controllers.widgets.circuit.actual'), 22)}
        <ValueBlock value={target} unit="°C" size={22} caption={targetCaption} />
        {widget.hasVoltage && <ValueBlock value={opening} unit="%" size={22} caption={openingCaption} />}
      </ValueRow>
    );
  } else {
    values = (
      <>
        {coolant(catalogText('overview.coolantTemperature'), 28)}
        <div className={styles.details}>
          <p>
            {targetCaption} {writeValue(target)}°
          </p>
          {widget.hasVoltage && (
            <p>
              {openingCaption} {writeValue(opening)}%
            </p>
          )}
        </div>
      </>
    );
  }
  return (
    <StatusFrame>
      <FaceRow>{values}</FaceRow>
    </StatusFrame>
  );
});

export const face: Face = { View: MixerFace };
