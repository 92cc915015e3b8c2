import { readJsonPath } from '../../src/core/json/read';
import { isKind } from '../../src/core/model/old/kinds';
import { perAccount } from '../accounts';
import { refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { addMeter } from '../fixtures/devices';
import { linkTo } from '../oldHome';

const emptyBattery = 1;
const searchTime = 5000;

/** Requests for devices of the old cabinet, besides their commands. */
export function oldDevices(cloud: Cloud) {
  cloud.oldCabinet('v1/objects/get_discharged_devices', [], ({ user: { oldHome } }) => {
    const discharged = [...oldHome.objects.values()].filter(
      ({ json }) => readJsonPath(['state', 'power', 'quality'], json, 'integer') === emptyBattery,
    );
    const devices = discharged.map(({ json: { id, name, cloud_type } }) => ({ id, name, cloud_type }));
    return {
      count: devices.length,
      batteries: Object.fromEntries(devices.map(({ id }) => [id, emptyBattery])),
      devices,
    };
  });

  cloud.oldCabinet(
    'task/set_id_device_to_trinket_3x_system',
    ['trinket_id_object', 'device_id_object'],
    ({ user: { oldHome }, params }) => {
      const { trinket_id_object: id, device_id_object: deviceId } = params;
      const keyFob = Number.isInteger(id) ? oldHome.objects.get(Number(id))?.json : undefined;
      if (!keyFob || !isKind({ json: keyFob }, 'keyFob')) return refuseOld('notFound');
      if (deviceId !== 'delete' && !(typeof deviceId === 'string' && /^\d+$/.test(deviceId)))
        return refuseOld('malformed');
      const device = oldHome.objects.get(Number(deviceId))?.json;
      if (deviceId !== 'delete' && !(device && isKind({ json: device }, 'actuator'))) return refuseOld('notFound');
      setTimeout(() => oldHome.set(Number(id), 'config.device', device ? linkTo(Number(deviceId)) : null), 3000);
      return {};
    },
  );
  cloud.oldCabinet(
    'task/set_default_unit_current_sensor_3x',
    ['id_object'],
    ({ user: { oldHome }, params: { id_object: id } }) => {
      const sensor = oldHome.objects.get(Number(id))?.json;
      if (!sensor || !isKind({ json: sensor }, 'analogSensor')) return refuseOld('notFound');
      const defaults = { unit: '%', min_measure_value: 0, max_measure_value: 100 };
      oldHome.runCommand('send_parameters_to_3x_sensor', Number(id), defaults);
      return {};
    },
  );

  // The search for a new meter. An offline controller never finds one.
  const searches = perAccount(() => new Map<number, { begun: number; port?: number }>());
  cloud.oldCabinet('v1/task/add_counter', ['system_id'], ({ user, params: { system_id: id } }) => {
    if (!Number.isInteger(id)) return refuseOld('malformed');
    if (!user.oldHome.objects.has(Number(id))) return refuseOld('notFound');
    searches(user).set(Number(id), { begun: Date.now() });
    return {};
  });
  cloud.oldCabinet('GET v1/task/adding_counter_state', ['system_id'], ({ user, params: { system_id: id } }) => {
    const search = searches(user).get(Number(id));
    if (!search) return refuseOld('notFound');
    const isOnline = user.oldHome.get(Number(id))?.system_connection_status === 1;
    if (!search.port && isOnline && Date.now() - search.begun >= searchTime) {
      search.port = 2;
      addMeter(user.oldHome, Number(id));
    }
    return search.port ? { state: 2, port: search.port } : { state: 1 };
  });
}
