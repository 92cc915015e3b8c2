import { numberAt } from '../../../../../core/catalog/binding/metrics';
import type { NumberControl, ToggleControl } from '../../../../../core/catalog/controls';
import type { CloudObject } from '../../../../../core/objects/cloudObject';

/** A setting that is true or false. */
export const switchAt = (path: string): ToggleControl => ({
  kind: 'toggle',
  id: path,
  path,
  payloadKey: path,
  command: 0,
  onStatuses: [],
  lockedStatuses: [],
});

/** A temperature in whole degrees. The boiler may keep its limits beside it. */
export const temperatureAt = (object: CloudObject, section: string): NumberControl => ({
  kind: 'number',
  id: section,
  path: `${section}.setpoint`,
  payloadKey: `${section}.setpoint`,
  command: 0,
  unit: '°',
  min: numberAt(object, `${section}.min`) ?? 0,
  max: numberAt(object, `${section}.max`) ?? 100,
  step: 1,
  precision: 0,
});
