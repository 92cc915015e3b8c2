import type { CurvePoint } from '../../../controls/curve/curve';
import { isJsonMap, type JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { settingOf } from '../../../core/model/old/programmeSettings';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';

/** The curve that the user has drawn for an old-cabinet programme, from cold to warm weather. */
export function programmeCurve(programme: ObjectRecord): CurvePoint[] {
  const points: CurvePoint[] = [];
  for (const point of (settingOf(programme, 'otc_editable_points') ?? []).filter(isJsonMap)) {
    const setpoint = readJsonPath(['aim_value'], point, 'number');
    const outside = readJsonPath(['out_value'], point, 'number');
    if (setpoint !== undefined && outside !== undefined) points.push({ setpoint, outside });
  }
  return points.sort((one, other) => one.outside - other.outside);
}

/** Converts the points of a curve into the JSON of an old-cabinet programme. */
export const toProgrammeCurve = (points: readonly CurvePoint[]): JsonMap[] =>
  points.map(({ setpoint, outside }) => ({ aim_value: setpoint, out_value: outside }));
