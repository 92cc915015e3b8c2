import { isJsonMap, type JsonMap } from '../../src/core/json/json';
import { circuitsProgramme, classicProgramme, isKind, kindName, type KindName } from '../../src/core/model/old/kinds';
import { refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { oldTypes } from '../oldCodes';

const maxCircuits = 20;
/** How long a controller takes to create a programme. */
const creationTime = 3000;

const circuitTypes: Readonly<Record<string, number>> = {
  boiler_circuit: oldTypes.boilerCircuit,
  mixer_circuit_low_temp: oldTypes.mixingCircuit,
  direct_circuit_high_temp: oldTypes.directCircuit,
  dhw_tank_circuit: oldTypes.hotWaterCircuit,
};
/** Programmes that can control heat sources. */
const heatingTypes = [classicProgramme, oldTypes.roomProgramme, circuitsProgramme, oldTypes.boilerCircuit].map(String);
const heatSources: KindName[] = ['boilerAdapter', 'pwmAdapter', 'voltageAdapter'];

const isAnyKind = (record: JsonMap, ...kinds: KindName[]) => kinds.some((kind) => isKind({ json: record }, kind));

/** Settings of old controllers and programmes with routes of their own, and the lists of devices to choose from. */
export function oldControllers(cloud: Cloud) {
  cloud.oldCabinet(
    'objects/set_mobile_config',
    ['id_object', 'mobile_config'],
    ({ user: { oldHome }, params: { id_object: id, mobile_config } }) => {
      if (!isJsonMap(mobile_config)) return refuseOld('malformed');
      if (!oldHome.objects.has(Number(id))) return refuseOld('notFound');
      for (const [name, value] of Object.entries(mobile_config))
        oldHome.set(Number(id), `mobile_config.${name}`, value);
      return {};
    },
  );
  cloud.oldCabinet(
    'PUT v1/systems/edit_systems_hidden',
    ['id_systems', 'is_hidden'],
    ({ user: { oldHome }, session, params }) => {
      const { id_systems: systems, is_hidden: isHidden } = params;
      if (!Array.isArray(systems) || typeof isHidden !== 'boolean') return refuseOld('malformed');
      for (const { json } of oldHome.objects.values()) if (systems.includes(json.id_system!)) json.is_hidden = isHidden;
      return { token: session.token };
    },
  );
  cloud.oldCabinet(
    'task/add_program_3x_system',
    ['root_id_object', 'program_type'],
    ({ user: { oldHome }, params: { root_id_object, program_type } }) => {
      const root = oldHome.objects.get(Number(root_id_object));
      const type = circuitTypes[String(program_type)];
      if (!root || !type) return refuseOld(root ? 'malformed' : 'notFound');
      const circuits = [...oldHome.objects.values()].filter(({ parent }) => parent === root.json.id);
      if (circuits.length >= maxCircuits) return refuseOld('malformed');
      setTimeout(() => {
        const id = Math.max(...oldHome.objects.keys()) + 1;
        oldHome.put(id, type, kindName({ json: { cloud_type: type } }), Number(root.json.id));
      }, creationTime);
      return {};
    },
  );
  // Boiler circuits that can take a programme's heat requests
  cloud.oldCabinet(
    'GET v1/task/get_heat_request_receivers',
    ['object_id'],
    ({ user: { oldHome }, params: { object_id: id } }) => {
      const programme = oldHome.get(id);
      if (!programme) return refuseOld('notFound');
      const { list } = oldHome.list({ id_system: programme.id_system!, object_type: oldTypes.boilerCircuit });
      return { receivers: list.filter((record) => record.id !== id) };
    },
  );

  cloud.oldCabinet(
    'objects/list_3x_automatic_device_objects',
    ({ user, params: { for_object_type: type, ...params } }) =>
      user.oldHome.list(params, (record) =>
        isAnyKind(record, 'actuator', ...(heatingTypes.includes(String(type)) ? heatSources : [])),
      ),
  );
  cloud.oldCabinet('objects/list_3x_automatic_device_objects_for_pump', ({ user, params }) =>
    user.oldHome.list(params, (record) => isAnyKind(record, 'actuator', 'voltageAdapter')),
  );
}
