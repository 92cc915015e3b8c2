import { expect, test } from 'vitest';
import { makeClients } from '../../../core/api/testClients';
import type { JsonMap } from '../../../core/json/json';
import { parseObjectRecord } from '../../../core/model/old/records/parse';
import { Notices } from '../../../core/notices';
import { type HolderServices, ObjectHolder } from '../../../core/objects/old/objectHolder';
import * as changes from './changes';

const notices = new Notices();
const order = (name: Parameters<typeof changes.sendOrder>[2]) => (target: ObjectHolder) =>
  changes.sendOrder(target, notices, name);

test.each<[command: string, params: JsonMap, change: (target: ObjectHolder) => unknown]>([
  ['send_parameters_to_3x_system', { cfg_radio: 1 }, (system) => changes.bindRadio(system).set(true)],
  ['send_parameters_to_3x_system', { cfg_ext: 1 }, (system) => changes.bindExt(system).set(true)],
  ['send_parameters_to_3x_system', { cfg_button: 0 }, (system) => changes.bindAlarmButton(system).set(false)],
  ['send_parameters_to_3x_system', { time_source_ntp: 1 }, (system) => changes.bindNtpTime(system).set(true)],
  ['send_parameters_to_3x_system', { time_source_gsm: 1 }, (system) => changes.bindGsmTime(system).set(true)],
  ['send_parameters_to_3x_system', { cfg_lk: 4 }, (system) => changes.bindCloudMode(system).set(4)],
  ['send_parameters_to_3x_system', { timezone: 180 }, (system) => changes.bindTimeZone(system).set(180)],
  ['send_parameters_to_3x_system', { cfg_psw: '1234' }, (system) => changes.setPassword(system, '1234')],
  ['send_gsm_parameters_to_3x_system', { cfg_mphone: 1 }, (gsm) => changes.bindMicrophone(gsm).set(true)],
  ['send_gsm_parameters_to_3x_system', { cfg_balussd: '*100#' }, (gsm) => changes.setBalanceCode(gsm, '*100#')],
  [
    'send_gsm_parameters_to_3x_system',
    { phone_number: '+79001234567', wait_code: 1, time_for_wait: 1000 },
    (gsm) => changes.setAlarmPhone(gsm, '+79001234567'),
  ],
  [
    'send_wifi_parameters_for_3x_system',
    { cfg_wifi_ssid: 'Home', cfg_wifi_psw: 'secret' },
    (wifi) => changes.setNetwork(wifi, 'Home', 'secret'),
  ],
  ['send_wifi_parameters_for_3x_system', { command: 'update_networks' }, order('update_networks')],
  ['send_command_to_3x_system', { command: 'balance' }, order('balance')],
])('%s is sent to a controller with %j', async (command, params, change) => {
  const clients = makeClients('old');
  const services = { ...clients, notices, holders: new Map() };
  const holder = new ObjectHolder(parseObjectRecord({ id: 3012 }), services as HolderServices);
  await change(holder);
  const sent = { ...params, id_object: 3012, token: clients.access.token };
  const calls = () => clients.cloud.calls.map((call) => [call.path, call.params]);
  await expect.poll(calls).toEqual([[`/api/task/${command}`, sent]]);
});
