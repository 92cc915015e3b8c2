import { observer } from 'mobx-react-lite';
import { type PointerEvent, type ReactNode, useRef } from 'react';
import { onLongPress } from '../../ui/motion/onLongPress';
import type { CurvePoint } from './curve';
import styles from './curve.module.css';
import { CurveChart, CurveLines, positionOn, pointAt } from './CurveChart';
import type { CurveDraft } from './curveDraft';
import { smoothCurve } from './smoothCurve';

/** How close a touch must be to grab a point, in pixels. */
const grabDistance = 24;

interface CurvePointsProps {
  draft: CurveDraft;
  label: string;
  isEnabled: boolean;
}

/** The own curve, whose points are dragged, and added by a tap. */
export const CurvePoints = observer(function CurvePoints({ draft, label, isEnabled }: CurvePointsProps) {
  const { points = [], window, limits, selectedIndex, isAdding, draggedPoint } = draft;
  const { isInverted } = limits.outside;
  /** The point under a finger that may still tap or hold it. */
  const touchedIndex = useRef<number>(undefined);

  const press = (event: PointerEvent) => {
    if (!isEnabled || isAdding) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    const { index } = hitTest(draft, event);
    if (!draft.isOld) return draft.grab(index);
    touchedIndex.current = index;
    const grab = () => {
      touchedIndex.current = undefined;
      draft.grab(index);
    };
    onLongPress(event.nativeEvent, 500, grab, true);
  };
  const move = (event: PointerEvent) => {
    if (draft.draggedPoint) draft.drag(hitTest(draft, event).position);
  };
  const lift = (event: PointerEvent) => {
    const { position, index } = hitTest(draft, event);
    if (index !== undefined && index === touchedIndex.current) draft.toggle(index);
    touchedIndex.current = undefined;
    draft.release();
    if (isEnabled && isAdding) draft.add(position);
  };

  const chart = {
    label,
    window,
    isInverted,
    unit: limits.unit,
    lines: [{ name: label, points: draft.isOld ? smoothCurve(points) : points, isChosen: true }],
  };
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
      {draggedPoint && (
        <Loupe draft={draft} point={draggedPoint}>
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
  point: CurvePoint;
  children: ReactNode;
}

/** Magnifies the area under the finger and shows the point's values. */
const Loupe = observer(function Loupe({ draft, point, children }: LoupeProps) {
  const { window, limits } = draft;
  const { outside, setpoint } = point;
  const [x, y] = positionOn(window, limits.outside.isInverted, point);
  const isBelow = x < 0.6 && y < 0.6;
  const [left, top] = [x, y].map((part) => `${50 - 200 * part}%`);
  const format = (value: number) => value.toFixed(limits.precision);
  return (
    <div className={styles.loupe} style={isBelow ? { right: 8 } : { left: 8 }} data-testid="pza.loupe">
      <div style={{ left, top, transformOrigin: `${100 * x}% ${100 * y}%` }}>{children}</div>
      <output>{`${format(outside)}° → ${format(setpoint)}${limits.unit}`}</output>
    </div>
  );
});
