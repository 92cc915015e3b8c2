import type { Bound } from '../../../core/bound';
import { isKind } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';

/** The command that changes the settings of a measuring device. */
export function sensorCommand(record: ObjectRecord): string {
  if (isKind(record, 'modbusThermostat')) return 'set_thermostat_modbus';
  return isKind(record, 'thermostat') ? 'set_thermostat' : 'send_parameters_to_3x_sensor';
}

/** The correction of readings, the limits beyond which they mean an alarm, and the delay before it is reported. */
type SensorSetting = 'correction' | 'pm_min' | 'pm_max' | 'pm_delay_alarm';

const kindsWithStaleSnapshot = ['climateSensor', 'batterySensor', 'analogSensor'] as const;

export function bindSensor(holder: ObjectHolder, setting: SensorSetting, missing?: number): Bound<number> {
  const { record } = holder;
  // A carbon monoxide sensor leaves out what is 0.
  const unreported = isKind(record, 'carbonMonoxideSensor') ? 0 : undefined;
  return bindDevice(holder, {
    at: `config.${setting}`,
    type: setting === 'pm_delay_alarm' ? 'integer' : 'number',
    command: sensorCommand(record),
    missing: missing ?? unreported,
    staleSnapshots: kindsWithStaleSnapshot.some((kind) => isKind(record, kind)) ? 1 : undefined,
  });
}
