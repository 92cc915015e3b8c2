import { observer } from 'mobx-react-lite';
import { type PointerEvent, type ReactNode, useRef } from 'react';
import { readableNumber } from '../../core/texts/readableNumber';
import type { CurvePoint } from './curve';
import styles from './curve.module.css';
import { CurveChart, CurveLines, placeOn, pointAt } from './CurveChart';
import type { CurveDraft } from './curveDraft';

/** How close a touch must be to grab a point, in pixels. */
const reach = 24;

interface CurvePointsProps {
  draft: CurveDraft;
  label: string;
  isEnabled: boolean;
}

/** The own curve, whose points are dragged, and added by a tap. */
export const CurvePoints = observer(function CurvePoints({ draft, label, isEnabled }: CurvePointsProps) {
  const { points = [], window, limits, selected, isAdding, isDragging } = draft;
  const { isInverted } = limits.outside;
  const area = useRef<HTMLDivElement>(null);

  const find = ({ clientX, clientY }: PointerEvent) => {
    const { left, top, width, height } = area.current!.getBoundingClientRect();
    const distance = (point: CurvePoint) => {
      const [x, y] = placeOn(window, isInverted, point);
      return Math.hypot(left + x * width - clientX, top + y * height - clientY);
    };
    const nearest = Math.min(...points.map(distance));
    return {
      value: pointAt(window, isInverted, (clientX - left) / width, (clientY - top) / height),
      point: nearest <= reach ? points.findLastIndex((point) => distance(point) === nearest) : undefined,
    };
  };

  const press = (event: PointerEvent) => {
    if (!isEnabled || isAdding) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    draft.grab(find(event).point);
  };
  const move = (event: PointerEvent) => {
    if (isDragging && selected !== undefined) draft.move(selected, find(event).value);
  };
  const lift = (event: PointerEvent) => {
    draft.release();
    if (isEnabled && isAdding) draft.add(find(event).value);
  };

  const chart = { label, window, isInverted, unit: limits.unit, lines: [{ name: label, points, isChosen: true }] };
  const dots = points.map((point, at) => {
    const [x, y] = placeOn(window, isInverted, point);
    return (
      <i
        key={at}
        className={styles.point}
        data-selected={at === selected || undefined}
        style={{ left: `${100 * x}%`, top: `${100 * y}%` }}
      />
    );
  });
  return (
    <CurveChart {...chart} id="pza.editor">
      <div
        ref={area}
        className={styles.points}
        data-adding={isAdding || undefined}
        onPointerDown={press}
        onPointerMove={move}
        onPointerUp={lift}
        onPointerCancel={() => draft.release()}
      >
        {dots}
      </div>
      {isDragging && selected !== undefined && (
        <Loupe draft={draft} at={selected}>
          <CurveLines {...chart} />
          {dots}
        </Loupe>
      )}
    </CurveChart>
  );
});

/** Magnifies the area under the finger and shows the point's values. */
const Loupe = observer(function Loupe({ draft, at, children }: { draft: CurveDraft; at: number; children: ReactNode }) {
  const { points = [], window, limits } = draft;
  const { outside, setpoint } = points[at]!;
  const [x, y] = placeOn(window, limits.outside.isInverted, points[at]!);
  const isBelow = x < 0.6 && y < 0.6;
  const [left, top] = [x, y].map((part) => `${50 - 200 * part}%`);
  const write = (value: number) => readableNumber(value.toFixed(limits.precision));
  return (
    <div className={styles.loupe} style={isBelow ? { right: 8 } : { left: 8 }} data-testid="pza.loupe">
      <div style={{ left, top, transformOrigin: `${100 * x}% ${100 * y}%` }}>{children}</div>
      <output>{`${write(outside)}° → ${write(setpoint)}${limits.unit}`}</output>
    </div>
  );
});
