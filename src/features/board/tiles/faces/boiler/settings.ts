import { numberAt } from '../../../../../core/catalog/binding/metrics';
import type { NumberControl, ToggleControl } from '../../../../../core/catalog/controls';
import type { CloudObject } from '../../../../../core/objects/cloudObject';

/** The command that changes settings. */
export const changeSettings = 0;

/** The control for a boolean setting. */
export const switchAt = (path: string): ToggleControl => ({
  kind: 'toggle',
  id: path,
  path,
  payloadKey: path,
  command: changeSettings,
  onStatuses: [],
  lockedStatuses: [],
});

/** The control for a temperature in whole degrees, within the boiler's limits if known. */
export const temperatureAt = (object: CloudObject, section: string): NumberControl => ({
  kind: 'number',
  id: section,
  path: `${section}.setpoint`,
  payloadKey: `${section}.setpoint`,
  command: changeSettings,
  unit: '°',
  min: numberAt(object, `${section}.min`) ?? 0,
  max: numberAt(object, `${section}.max`) ?? 100,
  step: 1,
  precision: 0,
});
