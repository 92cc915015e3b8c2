import { readJsonPath, valueIn } from '../../src/core/json/read';
import { isKind } from '../../src/core/model/kinds';
import { notFound, refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { heatAgainstLegionella } from '../oldHeating';

const hotWater = 32781;

/** Requests for programmes of the old cabinet, besides their commands. */
export function oldProgrammes(cloud: Cloud) {
  cloud.oldCabinet(
    'v1/task/force_raraz_antilegionella',
    ['object_id'],
    ({ user: { oldHome }, params: { object_id: id } }) => {
      const circuit = oldHome.objects.get(Number(id))?.json;
      if (circuit?.cloud_type !== hotWater) return refuseOld(notFound);
      setTimeout(() => heatAgainstLegionella(circuit), 3000);
      return {};
    },
  );
  cloud.oldCabinet('objects/list_3x_sensor_not_in_program_objects', ({ user: { oldHome }, params }) => {
    const { id_program: id, ...others } = params;
    const programme = oldHome.objects.get(Number(id))?.json;
    if (!programme) return refuseOld(notFound);
    const isAlarm = isKind({ json: programme }, 'security') || isKind({ json: programme }, 'sensorReaction');
    const watched = (readJsonPath(['config', 'sensors'], programme, 'list') ?? []).map((link) => valueIn(link, '->'));
    const isUsed = (sensor: number) =>
      watched.includes(sensor) ||
      ['sensor_temperature', 'sensor_environment'].some((name) => valueIn(programme, `config.${name}.->`) === sensor);
    return oldHome.list(
      { ...others, id_system: programme.id_system! },
      (record) =>
        (isKind({ json: record }, 'climateSensor') || (isAlarm && isKind({ json: record }, 'discreteSensor'))) &&
        !isUsed(Number(record.id)),
    );
  });
}
