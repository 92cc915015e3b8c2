import { observer } from 'mobx-react-lite';
import type { PointerEvent, ReactNode } from 'react';
import { readableNumber } from '../../core/texts/readableNumber';
import type { CurvePoint } from './curve';
import styles from './curve.module.css';
import { CurveChart, CurveLines, positionOn, pointAt } from './CurveChart';
import type { CurveDraft } from './curveDraft';

/** How close a touch must be to grab a point, in pixels. */
const grabDistance = 24;

interface CurvePointsProps {
  draft: CurveDraft;
  label: string;
  isEnabled: boolean;
}

/** The own curve, whose points are dragged, and added by a tap. */
export const CurvePoints = observer(function CurvePoints({ draft, label, isEnabled }: CurvePointsProps) {
  const { points = [], window, limits, selectedIndex, isAdding, isDragging } = draft;
  const { isInverted } = limits.outside;

  const press = (event: PointerEvent) => {
    if (!isEnabled || isAdding) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    draft.grab(hitTest(draft, event).index);
  };
  const move = (event: PointerEvent) => {
    if (isDragging && selectedIndex !== undefined) draft.move(selectedIndex, hitTest(draft, event).position);
  };
  const lift = (event: PointerEvent) => {
    const { position } = hitTest(draft, event);
    draft.release();
    if (isEnabled && isAdding) draft.add(position);
  };

  const chart = { label, window, isInverted, unit: limits.unit, lines: [{ name: label, points, isChosen: true }] };
  const dots = points.map((point, at) => {
    const [x, y] = positionOn(window, isInverted, point);
    return (
      <i
        key={at}
        className={styles.point}
        data-selected={at === selectedIndex || undefined}
        style={{ left: `${100 * x}%`, top: `${100 * y}%` }}
      />
    );
  });
  return (
    <CurveChart {...chart} id="pza.editor">
      <div
        className={styles.points}
        data-adding={isAdding || undefined}
        onPointerDown={press}
        onPointerMove={move}
        onPointerUp={lift}
        onPointerCancel={() => draft.release()}
      >
        {dots}
      </div>
      {isDragging && selectedIndex !== undefined && (
        <Loupe draft={draft} pointIndex={selectedIndex}>
          <CurveLines {...chart} />
          {dots}
        </Loupe>
      )}
    </CurveChart>
  );
});

/** The curve point at the position of a pointer, and the index of the existing point that it can grab. */
function hitTest({ points = [], window, limits }: CurveDraft, { currentTarget, clientX, clientY }: PointerEvent) {
  const { isInverted } = limits.outside;
  const { left, top, width, height } = currentTarget.getBoundingClientRect();
  const distance = (point: CurvePoint) => {
    const [x, y] = positionOn(window, isInverted, point);
    return Math.hypot(left + x * width - clientX, top + y * height - clientY);
  };
  const nearest = Math.min(...points.map(distance));
  return {
    position: pointAt(window, isInverted, (clientX - left) / width, (clientY - top) / height),
    index: nearest <= grabDistance ? points.findLastIndex((point) => distance(point) === nearest) : undefined,
  };
}

interface LoupeProps {
  draft: CurveDraft;
  pointIndex: number;
  children: ReactNode;
}

/** Magnifies the area under the finger and shows the point's values. */
const Loupe = observer(function Loupe({ draft, pointIndex, children }: LoupeProps) {
  const { points = [], window, limits } = draft;
  const { outside, setpoint } = points[pointIndex]!;
  const [x, y] = positionOn(window, limits.outside.isInverted, points[pointIndex]!);
  const isBelow = x < 0.6 && y < 0.6;
  const [left, top] = [x, y].map((part) => `${50 - 200 * part}%`);
  const format = (value: number) => readableNumber(value.toFixed(limits.precision));
  return (
    <div className={styles.loupe} style={isBelow ? { right: 8 } : { left: 8 }} data-testid="pza.loupe">
      <div style={{ left, top, transformOrigin: `${100 * x}% ${100 * y}%` }}>{children}</div>
      <output>{`${format(outside)}° → ${format(setpoint)}${limits.unit}`}</output>
    </div>
  );
});
