import type { Bound } from '../../core/bound';
import type { CurveControl } from '../../core/catalog/controls';
import type { Json } from '../../core/json/json';
import { type CurvePoint, defaultCurve, readCurve, writeCurve } from '../curve/curve';

export interface OwnCurveSetting {
  control: CurveControl;
  bound: Bound<Json>;
}

/** The points of an object's own curve while its editor is open. Without a stored curve, it starts with a default one. */
export function ownCurvePoints({ control, bound }: OwnCurveSetting) {
  const defaultPoints = defaultCurve(control);
  const hasStored = () => readCurve(bound.value).length > 0;
  return {
    /** Changes with the controller's curve. */
    get current(): readonly CurvePoint[] {
      return hasStored() ? readCurve(bound.value) : defaultPoints;
    },
    /** Returns what to save: the edited points, or the default ones if the user has accepted them. */
    pointsToSave(editedPoints: readonly CurvePoint[] | undefined): Json | undefined {
      const newPoints = editedPoints ?? (hasStored() ? undefined : defaultPoints);
      return newPoints && writeCurve(newPoints);
    },
  };
}
