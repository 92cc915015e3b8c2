import { isJsonMap, type JsonMap } from '../../../json/json';
import { entriesInOrder } from '../../../json/order';
import { readJsonPath } from '../../../json/read';
import { either, flag, integer, ObjectRecord, text, withFields } from './objectRecord';

/** A module or link through which a controller connects to the cloud. */
export class LinkRecord extends ObjectRecord {}

export class WifiRecord extends withFields(LinkRecord, {
  password: text('config.cfg_wifi_psw'),
  network: text('config.cfg_wifi_ssid'),
  /** The names of the networks in reach. */
  networks: ({ info }) => {
    const list = readJsonPath(['wifi_list'], info, 'list');
    const networks = list ?? entriesInOrder(readJsonPath(['wifi_list'], info, 'map') ?? {}).map(([, each]) => each);
    return networks.filter(isJsonMap).map((network) => readJsonPath(['ssid'], network, 'text'));
  },
}) {}

/** The GSM link with its SIM card. */
export class GsmLinkRecord extends withFields(LinkRecord, {
  phone: text('config.phone_number'),
  microphone: integer('config.cfg_mphone'),
  /** The code that the controller sends to ask for the balance. */
  balanceCode: text('config.cfg_balussd'),
  balance: (json) => text('info_bal')(json) || text('info.info_bal')(json),
  operator: text('info.info_operator'),
}) {}

export class GsmModuleRecord extends withFields(LinkRecord, { operator: text('info.operator') }) {}

interface Connection {
  /** Whether the controller has internet over this link. Undefined if the cloud doesn't send it. */
  isOnline: boolean | undefined;
  /** Undefined if the cloud doesn't send it. */
  isInUse?: boolean;
  level?: number;
}

/** The codes of the `cloudModes` that allow each link. */
const modesWithWifi = [2, 3, 4, 5];
const modesWithGsm = [1, 3, 4, 5];

/** A controller. */
export class SystemRecord extends withFields(ObjectRecord, {
  /** A controller's own id, even if the cloud sends no "id_system". */
  systemId: either(integer('id_system'), integer('id')),
  ident: text('info.ident'),
  imei: text('info.imei'),
  radioFirmware: text('info.info_verrf'),
  firmware: text('info.info_vermain'),
  /** The controller's clock, in seconds since 1970. */
  time: integer('info.info_time'),
  timeZone: integer('config.timezone'),
  timeFromGsm: integer('config.time_source_gsm'),
  timeFromCabinet: integer('config.time_source_lk'),
  timeFromNtp: integer('config.time_source_ntp'),
  /** How the controller connects to the cloud; see `cloudModes`. */
  cloudMode: integer('config.cfg_lk'),
  password: text('config.cfg_psw'),
  ext: integer('config.cfg_ext'),
  radio: integer('config.cfg_radio'),
  /** 1 if an alarm button is wired to the input for a current sensor. */
  alarmButton: integer('config.cfg_button'),
  connectionDelta: text('system_connection_delta'),
  /** Whether the user has hidden it from the lists. */
  isHidden: flag('is_hidden'),
  alertToMail: integer('alert_to_mail'),
  alertType: integer('alert_type'),
}) {
  /** The Wi-Fi and GSM links, at most one of each: the last in the cloud's list. */
  get links(): (WifiRecord | GsmLinkRecord)[] {
    const items = this.linkItems;
    return items
      .filter((item, index) => items.findLastIndex(({ type }) => type === item.type) === index)
      .map((item) => (item.type === 'wifi' ? new WifiRecord(item) : new GsmLinkRecord(item)));
  }

  /** Whether the controller's cloud mode allows a link, connected or not. */
  mayUse(type: 'wifi' | 'gsm'): boolean {
    return (type === 'wifi' ? modesWithWifi : modesWithGsm).includes(this.cloudMode ?? 0);
  }

  /** Whether the controller tries GSM before Wi-Fi to reach the cloud. */
  get triesGsmFirst(): boolean {
    return this.cloudMode === 1 || this.cloudMode === 3;
  }

  connectionBy(type: 'wifi' | 'gsm'): Connection {
    const items = this.linkItems.filter((link) => link.type === type);
    const isOnline = this.isOnlineBy(type, items);
    const item = items.at(-1);
    if (!item) return { isOnline, level: readJsonPath([`${type}_state`, 'signal_level'], this.json, 'integer') };
    return { isOnline, isInUse: item.use_inet !== 'not_use', level: readJsonPath(['level'], item, 'integer') };
  }

  private isOnlineBy(type: 'wifi' | 'gsm', items: readonly JsonMap[]): boolean | undefined {
    const reports = items.map(({ use_inet: use }) => use).filter((use) => use === 'connect' || use === 'disconnect');
    if (reports.length) return reports.at(-1) === 'connect';
    if (type === 'gsm') return false;
    const channelStatus = readJsonPath(['wifi_state', 'lk_channel_status'], this.json, 'integer');
    return channelStatus === undefined ? undefined : channelStatus === 1;
  }

  private get linkItems(): JsonMap[] {
    const read = (key: string) => readJsonPath([key], this.json, 'list');
    const items = read('system_connection') ?? read('connection') ?? [];
    return items.filter(isJsonMap).filter(({ type }) => type === 'wifi' || type === 'gsm');
  }
}
