/*
 * Starts the heating against legionella for a hot water circuit, and lists the sensors that could
 * still be added to a programme. Both routes look up one object by its id first and refuse the
 * request if it is unsuitable or unknown.
 */
import { readJsonPath, valueIn } from '../../src/core/json/read';
import { isKind } from '../../src/core/model/old/kinds';
import { refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { oldTypes } from '../oldCodes';
import { heatAgainstLegionella } from '../oldHeating';

/** Requests for programmes of the old cabinet, besides their commands. */
export function oldProgrammes(cloud: Cloud) {
  cloud.oldCabinet(
    'v1/task/force_raraz_antilegionella',
    ['object_id'],
    ({ user: { oldHome }, params: { object_id: id } }) => {
      const circuit = oldHome.objects.get(Number(id))?.json;
      // An unknown id leaves circuit undefined, so this one comparison covers both a missing
      // object and one of another type.
      if (circuit?.cloud_type !== oldTypes.hotWaterCircuit) return refuseOld('notFound');
      // The answer goes out at once and the heating starts 3 seconds later, on the record that was
      // found now.
      setTimeout(() => heatAgainstLegionella(circuit), 3000);
      return {};
    },
  );
  cloud.oldCabinet('objects/list_3x_sensor_not_in_program_objects', ({ user: { oldHome }, params }) => {
    // The programme's id is separated because the remaining parameters are passed on to the list
    // as they are.
    const { id_program: id, ...listParams } = params;
    const programme = oldHome.objects.get(Number(id))?.json;
    if (!programme) return refuseOld('notFound');
    // Discrete sensors are offered just to these two kinds of programme; others get climate
    // sensors alone.
    const hasContacts = isKind({ json: programme }, 'security') || isKind({ json: programme }, 'sensorReaction');
    const watchedSensors = (readJsonPath(['config', 'sensors'], programme, 'list') ?? []).map((link) =>
      valueIn(link, '->'),
    );
    // A programme can refer to a sensor in its list or in one of two single links. Ids are
    // compared strictly, which is why the record's id is converted to a number below.
    const isUsed = (sensor: number) =>
      watchedSensors.includes(sensor) ||
      ['sensor_temperature', 'sensor_environment'].some((name) => valueIn(programme, `config.${name}.->`) === sensor);
    return oldHome.list(
      { ...listParams, id_system: programme.id_system! },
      (record) =>
        (isKind({ json: record }, 'climateSensor') || (hasContacts && isKind({ json: record }, 'discreteSensor'))) &&
        !isUsed(Number(record.id)),
    );
  });
}
