import type { ReactNode } from 'react';
import { readableNumber } from '../../core/texts/readableNumber';
import { scaleMarks } from '../../ui/fields/number';
import type { CurvePoint, CurveWindow } from './curve';
import styles from './curve.module.css';
import { namePosition, namesToRaise } from './curveNames';

export interface ChartLine {
  name: string;
  label?: string;
  /** Ordered from warm to cold. */
  points: readonly CurvePoint[];
  isChosen?: boolean;
  colour?: string;
  isDashed?: boolean;
}

interface CurveChartProps {
  label: string;
  window: CurveWindow;
  /** Whether the warm end is on the left. */
  isInverted: boolean;
  unit?: string;
  lines: readonly ChartLine[];
  hasNames?: boolean;
  /** Whether it stands among settings, with thinner lines and smaller names. */
  isSmall?: boolean;
  onChoose?: (name: string) => void;
  /** Drawn over the lines, such as draggable points. */
  children?: ReactNode;
  id?: string;
}

/** A point's position from the top left, as fractions of the chart's size. */
export function positionOn(
  { outside, setpoint }: CurveWindow,
  isInverted: boolean,
  point: CurvePoint,
): [number, number] {
  const across = (point.outside - outside[0]) / (outside[1] - outside[0]);
  return [isInverted ? 1 - across : across, (setpoint[1] - point.setpoint) / (setpoint[1] - setpoint[0])];
}

export function pointAt({ outside, setpoint }: CurveWindow, isInverted: boolean, x: number, y: number): CurvePoint {
  const across = isInverted ? 1 - x : x;
  return {
    outside: outside[0] + across * (outside[1] - outside[0]),
    setpoint: setpoint[1] - y * (setpoint[1] - setpoint[0]),
  };
}

const percent = (part: number) => `${100 * part}%`;

/** Heating curves: the coolant temperature over the outside temperature. */
export function CurveChart(props: CurveChartProps) {
  const { label, window, isInverted, unit = '°', lines, hasNames, isSmall, onChoose, children, id } = props;
  const positionOf = (point: CurvePoint) => positionOn(window, isInverted, point);
  const orderedLines = [...lines].sort((one, other) => Number(!!one.isChosen) - Number(!!other.isChosen));
  const namePositions = hasNames ? orderedLines.map(({ points }) => positionOf(namePosition(points, window))) : [];
  const raisedNames = namesToRaise(namePositions);
  return (
    <figure
      className={styles.chart}
      aria-label={label}
      data-named={hasNames || undefined}
      data-small={isSmall || undefined}
      data-testid={id}
    >
      <div className={styles.plot}>
        {scaleMarks(...window.setpoint).map((setpoint) => (
          <span
            key={setpoint}
            className={styles.level}
            style={{ top: percent(positionOf({ setpoint, outside: 0 })[1]) }}
          >
            {readableNumber(String(setpoint)) + unit}
          </span>
        ))}
        {scaleMarks(...window.outside).map((outside) => (
          <span
            key={outside}
            className={styles.mark}
            style={{ left: percent(positionOf({ outside, setpoint: 0 })[0]) }}
          >
            {readableNumber(String(outside))}°
          </span>
        ))}
        <CurveLines window={window} isInverted={isInverted} lines={orderedLines} onChoose={onChoose} />
        {namePositions.map(([x, y], at) => {
          const { name, label = name, isChosen, colour } = orderedLines[at]!;
          return (
            <span
              key={`${name}${at}`}
              className={isChosen ? styles.chosenName : styles.name}
              // Thin text isn't readable in every line colour.
              style={{ '--across': x, top: percent(y), color: colour && 'var(--text)' }}
              data-raised={raisedNames.has(at) || undefined}
            >
              {label}
            </span>
          );
        })}
        {children}
      </div>
    </figure>
  );
}

type CurveLinesProps = Pick<CurveChartProps, 'window' | 'isInverted' | 'lines' | 'onChoose'>;

export function CurveLines({ window, isInverted, lines, onChoose }: CurveLinesProps) {
  const path = (points: readonly CurvePoint[]) =>
    points.map((point) => positionOn(window, isInverted, point).map((part) => (100 * part).toFixed(2))).join(' ');
  return (
    <svg className={styles.lines} viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden>
      {lines.map(({ name, points, isChosen, colour, isDashed }, at) => (
        <g key={`${name}${at}`} onClick={onChoose && (() => onChoose(name))}>
          {onChoose && <polyline className={styles.reach} points={path(points)} />}
          <polyline
            className={isChosen ? styles.chosen : styles.line}
            data-dashed={isDashed || undefined}
            style={{ stroke: colour }}
            points={path(points)}
          />
        </g>
      ))}
    </svg>
  );
}
