import { readJsonPath } from '../../src/core/json/read';
import { isKind } from '../../src/core/model/kinds';
import { perAccount } from '../accounts';
import { malformed, notFound, refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { addMeter } from '../furniture/devices';
import { linkTo } from '../oldHome';

const empty = 1;
const searchTime = 5000;

/** Requests for devices of the old cabinet, besides their commands. */
export function oldDevices(cloud: Cloud) {
  cloud.oldCabinet('v1/objects/get_discharged_devices', [], ({ user: { oldHome } }) => {
    const found = [...oldHome.objects.values()].filter(
      ({ json }) => readJsonPath(['state', 'power', 'quality'], json, 'integer') === empty,
    );
    const devices = found.map(({ json: { id, name, cloud_type } }) => ({ id, name, cloud_type }));
    return { count: devices.length, batteries: Object.fromEntries(devices.map(({ id }) => [id, empty])), devices };
  });

  cloud.oldCabinet(
    'task/set_id_device_to_trinket_3x_system',
    ['trinket_id_object', 'device_id_object'],
    ({ user: { oldHome }, params }) => {
      const { trinket_id_object: id, device_id_object: device } = params;
      const fob = Number.isInteger(id) ? oldHome.objects.get(Number(id))?.json : undefined;
      if (!fob || !isKind({ json: fob }, 'keyFob')) return refuseOld(notFound);
      if (device !== 'delete' && !(typeof device === 'string' && /^\d+$/.test(device))) return refuseOld(malformed);
      const driven = oldHome.objects.get(Number(device))?.json;
      if (device !== 'delete' && !(driven && isKind({ json: driven }, 'actuator'))) return refuseOld(notFound);
      setTimeout(() => oldHome.set(Number(id), 'config.device', driven ? linkTo(Number(device)) : null), 3000);
      return {};
    },
  );
  cloud.oldCabinet(
    'task/set_default_unit_current_sensor_3x',
    ['id_object'],
    ({ user: { oldHome }, params: { id_object: id } }) => {
      const sensor = oldHome.objects.get(Number(id))?.json;
      if (!sensor || !isKind({ json: sensor }, 'analogSensor')) return refuseOld(notFound);
      const usual = { unit: '%', min_measure_value: 0, max_measure_value: 100 };
      oldHome.runCommand('send_parameters_to_3x_sensor', Number(id), usual);
      return {};
    },
  );

  // The search for a new meter. An offline controller never finds one.
  const searches = perAccount(() => new Map<number, { begun: number; port?: number }>());
  cloud.oldCabinet('v1/task/add_counter', ['system_id'], ({ user, params: { system_id: id } }) => {
    if (!Number.isInteger(id)) return refuseOld(malformed);
    if (!user.oldHome.objects.has(Number(id))) return refuseOld(notFound);
    searches(user).set(Number(id), { begun: Date.now() });
    return {};
  });
  cloud.oldCabinet('GET v1/task/adding_counter_state', ['system_id'], ({ user, params: { system_id: id } }) => {
    const search = searches(user).get(Number(id));
    if (!search) return refuseOld(notFound);
    const isReached = user.oldHome.get(Number(id))?.system_connection_status === 1;
    if (!search.port && isReached && Date.now() - search.begun >= searchTime) {
      search.port = 2;
      addMeter(user.oldHome, Number(id));
    }
    return search.port ? { state: 2, port: search.port } : { state: 1 };
  });
}
