import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { textColour } from '../../../controls/old/textColour';
import { meterPhases, phaseReading, totalPower } from '../../../core/model/old/meterPhases';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { writeNumber } from '../../../ui/fields/number';
import { textWidth } from '../../../ui/theme/textWidth';
import styles from './MeterTile.module.css';

interface MeterTileProps extends HolderProps {
  /** Whether to hide the values, but keep their space. */
  isCovered?: boolean;
}

interface Reading {
  name: string;
  value: number | undefined;
  decimals: number;
  colour?: string;
}

/** The content of an electricity meter's tile: all values of a single phase, or the power of each phase. */
export const MeterTile = observer(function MeterTile({ holder: { record }, isCovered }: MeterTileProps) {
  const { theme } = useApp();
  const phases = meterPhases(record);
  const singlePhase = phases.length === 1 ? phases[0] : undefined;
  const readings: Reading[] = singlePhase
    ? [
        { name: translate('Ток'), value: phaseReading(record, singlePhase, 'current'), decimals: 1 },
        { name: translate('Напряжение'), value: phaseReading(record, singlePhase, 'voltage'), decimals: 1 },
        { name: translate('Мощность'), value: phaseReading(record, singlePhase, 'power'), decimals: 2 },
      ]
    : [
        { name: translate('Мощность'), value: totalPower(record), decimals: 2 },
        ...phases.map((phase) => ({
          name: translate(`Фаза ${phase.letter}`),
          value: phaseReading(record, phase, 'power'),
          decimals: 2,
          colour: textColour(phase.colour, theme.isDark),
        })),
      ];
  const texts = readings.map(({ value, decimals }) => (value === undefined ? '--' : writeNumber(value, decimals)));
  const widths = {
    '--name': Math.max(...readings.map(({ name }) => textWidth(name, 400, 'Dezoru'))) + 0.1,
    // The font's digits are all as wide as a zero.
    '--value': Math.max(...texts.map((text) => textWidth(text.replaceAll(/\d/g, '0'), 700, 'Montserrat'))) + 0.1,
  };
  return (
    <dl className={styles.tile} style={widths} data-covered={isCovered || undefined}>
      {readings.map(({ name, colour }, at) => (
        <div key={name} style={{ color: colour }}>
          <dt>{name}</dt>
          <dd>{texts[at]}</dd>
        </div>
      ))}
    </dl>
  );
});
