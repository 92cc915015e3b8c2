import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { isKind } from '../../src/core/model/old/kinds';
import { refuseOld } from '../answers';
import { oldNameFor } from '../catalog';
import type { Cloud, Exchange } from '../cloud';
import { findSensor } from '../fixtures/devices';
import { putController } from '../fixtures/oldControllers';
import { oldStates, oldTypes } from '../oldCodes';
import { stateOf, terminal } from '../oldDevices';
import type { OldHome } from '../oldHome';

/** How long a controller takes to find a device or install an update. */
const searchTime = 3000;
const inputPort = 3;

/** The type of a controller, by the last characters of its serial number. */
const kindsBySerial: Readonly<Record<string, number>> = { VR0: 14726, VK4: 14725, VK3: 14723 };
const modemController = 14720;

const isOfKind = (record: JsonMap | undefined, kind: 'system' | 'loraAdapter') =>
  !!record && isKind({ json: record }, kind);

/** Adds controllers and devices to an account, and updates their firmware. */
export function oldAdding(cloud: Cloud) {
  cloud.oldCabinet('user/registrate_3x_system', ['ident'], ({ user, params: { ident: given } }) => {
    if (typeof given !== 'string') return refuseOld('malformed');
    const ident = given.replaceAll('-', '').toUpperCase();
    if (!/^([\dA-Z]{12}|\d{15})$/.test(ident)) return refuseOld('notFound');
    const owner = cloud.accounts.find(({ oldHome }) =>
      [...oldHome.objects.values()].some(({ json }) => json.system_ident === ident),
    );
    if (owner) return refuseOld('systemTaken', { email: owner.email });
    const kind = ident.length === 15 ? modemController : (kindsBySerial[ident.slice(-3)] ?? 14722);
    putController(user.oldHome, user.oldHome.newId(), kind, ident, ident);
    return {};
  });

  cloud.oldCabinet(
    'task/send_for_3x_system_sensor_types',
    ['id_system', 'devices'],
    ({ user: { oldHome }, params: { id_system, devices } }) => {
      if (!isOfKind(oldHome.objects.get(Number(id_system))?.json, 'system')) return refuseOld('notFound');
      if (!Array.isArray(devices) || !devices.every(isInput)) return refuseOld('malformed');
      setTimeout(() => (devices as JsonMap[]).forEach((device) => setInput(oldHome, id_system!, device)), searchTime);
      return {};
    },
  );

  cloud.oldCabinet('POST v1/task/add_device_by_sn', ['serial_number', 'object_id'], ({ user: { oldHome }, params }) => {
    const { serial_number: serial, object_id: system } = params;
    if (!isOfKind(oldHome.objects.get(Number(system))?.json, 'system')) return refuseOld('notFound');
    if (typeof serial !== 'string' || serial.length !== 12) return refuseOld('malformed');
    findSensor(oldHome, Number(system), oldTypes.temperatureSensor, 21.5, { 'info.ident': serial, ident: serial });
    return {};
  });
  cloud.oldCabinet(
    'POST v1/task/add_lora_adapter_device',
    ['object_id'],
    ({ user: { oldHome }, params: { object_id: id } }) => {
      const adapter = oldHome.objects.get(Number(id))?.json;
      if (!isOfKind(adapter, 'loraAdapter')) return refuseOld('notFound');
      findSensor(oldHome, Number(adapter!.id_system), oldTypes.humiditySensor, 45, {
        'info.iface': { group: 2, port: 11 },
      });
      return {};
    },
  );

  for (const path of ['update_device', 'update_single_device'])
    cloud.oldCabinet(
      `POST v1/task/${path}`,
      ['object_id'],
      ({ user: { oldHome }, params: { object_id: id } }: Exchange) => {
        const record = oldHome.objects.get(Number(id))?.json;
        if (!record) return refuseOld('notFound');
        setTimeout(() => install(oldHome, record), searchTime);
        return {};
      },
    );
}

const isInput = (device: Json) =>
  isJsonMap(device) &&
  Object.keys(device).length === 2 &&
  [1, 2, 3, 4, 5].includes(Number(device.channel_index)) &&
  Number.isInteger(device.type) &&
  Number(device.type) >= 0;

/** Sets the type of sensor on one of the inputs Д1 to Д5; 0 removes it. */
function setInput(home: OldHome, system: Json, { channel_index: channel, type }: JsonMap) {
  const { list } = home.list({ id_system: system, iface_type: 0, iface_port: inputPort });
  const sensor = list.find(({ info }) => isJsonMap(info) && info.channel_index === channel);
  if (sensor && sensor.cloud_type === type) return;
  if (sensor && type !== 0) return home.set(Number(sensor.id), 'cloud_type', type!);
  if (sensor) return home.remove(Number(sensor.id));
  if (type === 0) return;
  const name = oldNameFor(Number(type), home.language);
  home.put(home.newId(), Number(type), name, Number(system), {
    ...terminal(inputPort, Number(channel)),
    ...stateOf(oldStates.normal),
  });
}

/** Installs the firmware that a device was offered. Controllers have no such offer. */
function install(home: OldHome, record: JsonMap) {
  const offeredFirmware = record.firmware_info;
  if (!isJsonMap(offeredFirmware)) return;
  home.set(Number(record.id), 'info.fw_version', offeredFirmware.version ?? null);
  home.set(Number(record.id), 'firmware_info.need_upd', false);
}
