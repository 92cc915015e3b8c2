import { compareStructural as isEqual, makeAutoObservable, observableRef } from 'mobx';
import {
  type CurveLimits,
  type CurvePoint,
  type CurveWindow,
  nearestAllowed,
  allowedOutside,
  insertionIndex,
  windowFor,
} from './curve';

/** The unsaved choice of a curve, and edits of the own one. */
export class CurveDraft {
  isChanged = false;
  selectedIndex: number | undefined = undefined;
  /** Whether the next tap on the chart adds a point. */
  isAdding = false;
  private draggedIndex: number | undefined = undefined;
  /** The visible range, fixed during a drag so that the point stays under the finger. */
  window: CurveWindow;

  constructor(
    public chosenCurve: string,
    public points: readonly CurvePoint[] | undefined,
    readonly limits: CurveLimits,
    /** In the old cabinet, a point is dragged after a long press and selected by a tap; the chart starts at 0 °C. */
    readonly isOld = false,
  ) {
    this.window = this.windowOf(points);
    makeAutoObservable(this, { limits: false, isOld: false, points: observableRef, window: observableRef });
  }

  get draggedPoint(): CurvePoint | undefined {
    return this.draggedIndex === undefined ? undefined : this.points?.[this.draggedIndex];
  }

  get canAdd(): boolean {
    return (this.points?.length ?? Infinity) < this.limits.maxPoints;
  }

  /** A curve needs two points. */
  get canRemove(): boolean {
    return (this.points?.length ?? 0) > 2;
  }

  /** Takes over an update of the own curve, which drops the edits. */
  replace(points: readonly CurvePoint[] | undefined): void {
    if (isEqual(points, this.points)) return;
    this.points = points;
    this.window = this.windowOf(points);
    this.isChanged = false;
    this.selectedIndex = this.draggedIndex = undefined;
  }

  choose(curve: string): void {
    this.chosenCurve = curve;
  }

  startAdding(): void {
    this.isAdding = this.canAdd;
  }

  stopEditing(): void {
    this.isAdding = false;
    this.selectedIndex = undefined;
  }

  /** Starts to drag a point. In the new cabinet, this also selects it, or none. */
  grab(pointIndex: number | undefined): void {
    this.draggedIndex = pointIndex;
    if (!this.isOld) this.selectedIndex = pointIndex;
  }

  drag(position: CurvePoint): void {
    const { draggedIndex, selectedIndex } = this;
    if (draggedIndex === undefined) return;
    this.move(draggedIndex, position);
    if (this.isOld) this.selectedIndex = selectedIndex;
  }

  release(): void {
    if (this.draggedIndex !== undefined) this.window = this.windowOf(this.points);
    this.draggedIndex = undefined;
  }

  /** Selects a point, or deselects the selected one. */
  toggle(pointIndex: number): void {
    this.selectedIndex = pointIndex === this.selectedIndex ? undefined : pointIndex;
  }

  move(at: number, changes: Partial<CurvePoint>): void {
    const { points, limits } = this;
    const point = points?.[at];
    if (!points || !point) return;
    const outside = changes.outside === undefined ? point.outside : allowedOutside(points, at, changes.outside, limits);
    const setpoint =
      changes.setpoint === undefined
        ? point.setpoint
        : nearestAllowed(changes.setpoint, limits.setpoint, limits.precision);
    this.change(points.with(at, { outside, setpoint }), at);
  }

  /** Adds a point unless it would coincide with another one, and ends the adding mode. */
  add(point: CurvePoint): void {
    const { points, limits } = this;
    this.isAdding = false;
    if (!points || !this.canAdd) return;
    const outside = nearestAllowed(point.outside, limits.outside, limits.precision);
    const setpoint = nearestAllowed(point.setpoint, limits.setpoint, limits.precision);
    const at = insertionIndex(points, outside, limits);
    if (at !== undefined) this.change(points.toSpliced(at, 0, { outside, setpoint }), at);
  }

  remove(at: number): void {
    if (this.points && this.canRemove) this.change(this.points.toSpliced(at, 1));
  }

  private windowOf(points: readonly CurvePoint[] = []): CurveWindow {
    return windowFor(points, this.isOld ? 0 : undefined);
  }

  private change(points: readonly CurvePoint[], selected?: number): void {
    this.points = points;
    this.selectedIndex = selected;
    this.isChanged = true;
    if (this.draggedIndex === undefined) this.window = this.windowOf(points);
  }
}
