import type { Notices } from '../../../core/notices';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';

const systemCommand = 'send_parameters_to_3x_system';
/** How many snapshots with the old value can follow a change. */
const staleSnapshots = 1;

const flagSetting = (key: string, options?: { staleSnapshots: number }) => (system: ObjectHolder) =>
  bindDevice(system, { at: `config.${key}`, type: 'flag', command: systemCommand, ...options });
const integerSetting = (key: string) => (system: ObjectHolder) =>
  bindDevice(system, { at: `config.${key}`, type: 'integer', command: systemCommand, staleSnapshots });

export const bindRadio = flagSetting('cfg_radio', { staleSnapshots });
export const bindExt = flagSetting('cfg_ext', { staleSnapshots });
export const bindAlarmButton = flagSetting('cfg_button', { staleSnapshots });
export const bindNtpTime = flagSetting('time_source_ntp', { staleSnapshots });
export const bindGsmTime = flagSetting('time_source_gsm');
export const bindCloudMode = integerSetting('cfg_lk');
export const bindTimeZone = integerSetting('timezone');

export const bindClock = (system: ObjectHolder) =>
  bindDevice(system, {
    at: 'info.info_time',
    type: 'integer',
    command: 'send_system_time',
    param: 'time',
    staleSnapshots,
  });

/** The microphone is a setting of the GSM link, not of the controller. */
export const bindMicrophone = (link: ObjectHolder) =>
  bindDevice(link, { at: 'config.cfg_mphone', type: 'flag', command: 'send_gsm_parameters_to_3x_system' });

/** Resolves to false if the cloud has refused the password. The user has then been notified. */
export const setPassword = (system: ObjectHolder, password: string) =>
  system.change({ 'config.cfg_psw': password }, systemCommand, { cfg_psw: password });

export const setAlarmPhone = (gsm: ObjectHolder, phone: string) =>
  gsm.change({ 'config.phone_number': phone }, 'send_gsm_parameters_to_3x_system', {
    phone_number: phone,
    wait_code: 1,
    time_for_wait: 1000,
  });

export const setBalanceCode = (gsm: ObjectHolder, code: string) =>
  gsm.change({ 'config.cfg_balussd': code }, 'send_gsm_parameters_to_3x_system', { cfg_balussd: code });

export const setNetwork = (wifi: ObjectHolder, name: string, password: string) =>
  wifi.change({ 'config.cfg_wifi_ssid': name, 'config.cfg_wifi_psw': password }, 'send_wifi_parameters_for_3x_system', {
    cfg_wifi_ssid: name,
    cfg_wifi_psw: password,
  });

/** Sends a command that changes no setting, and shows a notice once the cloud has accepted it. */
export async function sendOrder(
  target: ObjectHolder,
  notices: Notices,
  order: 'ust' | 'reboot' | 'drop_settings' | 'balance' | 'update_networks',
): Promise<void> {
  const isOfWifi = order === 'update_networks';
  const command = isOfWifi ? 'send_wifi_parameters_for_3x_system' : 'send_command_to_3x_system';
  if (!(await target.change({}, command, { command: order }))) return;
  const title = translate(order === 'balance' ? 'Balance update command sended' : 'Command sended');
  notices.show({ title, tone: 'success' });
}
