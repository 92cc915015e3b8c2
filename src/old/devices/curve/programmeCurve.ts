import type { CurvePoint } from '../../../controls/curve/curve';
import { isJsonMap, type JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { settingOf } from '../../../core/model/programmeSettings';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';

/** The own curve of a programme of the old cabinet, from cold to warm. */
export function programmeCurve(programme: ObjectRecord): CurvePoint[] {
  const points = (settingOf(programme, 'otc_editable_points') ?? []).filter(isJsonMap).flatMap((point) => {
    const setpoint = readJsonPath(['aim_value'], point, 'number');
    const outside = readJsonPath(['out_value'], point, 'number');
    return setpoint === undefined || outside === undefined ? [] : { setpoint, outside };
  });
  return points.sort((one, other) => one.outside - other.outside);
}

/** The points as such a programme keeps them. */
export const toProgrammeCurve = (points: readonly CurvePoint[]): JsonMap[] =>
  points.map(({ setpoint, outside }) => ({ aim_value: setpoint, out_value: outside }));
