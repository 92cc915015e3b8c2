import { numberAt } from '../../../../../core/catalog/binding/metrics';
import type { NumberControl, ToggleControl } from '../../../../../core/catalog/controls';
import { settingsCommand } from '../../../../../core/model/commandCodes';
import type { CloudObject } from '../../../../../core/objects/cloudObject';

/** The control for a boolean setting. */
export const switchAt = (path: string): ToggleControl => ({
  kind: 'toggle',
  id: path,
  path,
  payloadKey: path,
  command: settingsCommand,
  onStatuses: [],
  lockedStatuses: [],
});

/** The control for a temperature in whole degrees, within the boiler's limits if known. */
export const temperatureAt = (object: CloudObject, section: string): NumberControl => ({
  kind: 'number',
  id: section,
  path: `${section}.setpoint`,
  payloadKey: `${section}.setpoint`,
  command: settingsCommand,
  unit: '°',
  min: numberAt(object, `${section}.min`) ?? 0,
  max: numberAt(object, `${section}.max`) ?? 100,
  step: 1,
  precision: 0,
});
