import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { perAccount } from '../accounts';
import { type AnswerMap, refuseOld } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { clockOffset } from '../oldHome';
import type { OldEvent } from '../oldJournal';
import { answerInvitation, oldPeopleOf } from '../oldPeople';

const hour = 3600;

const pushKinds = ['alarm_events', 'normal_events', 'security_state', 'system_events', 'low_batt_events'];
const isOneOf =
  (...values: Json[]) =>
  (value: Json) =>
    values.includes(value);
const alertFields: Readonly<Record<string, (value: Json) => boolean>> = {
  alert_to_mail: isOneOf(true, false, 0, 1),
  alert_type: isOneOf(0, 1, 2, 3),
  alert_to_push: isOneOf(true, false, 0, 1),
  push_alert_type: isOneOf(0, 1, 2, 3),
};

const pageParams = ['timestamp_raraz', 'timestamp_end', 'list_raraz', 'list_amount'];
const eventParams = ['system_id', 'device_ids', 'call_sms', 'mail', 'system_event', ...pageParams];

/** The old cabinet's alerts, push settings, journals and notifications. */
export function alarms(cloud: Cloud) {
  pushSettings(cloud);
  journals(cloud);
  notifications(cloud);

  cloud.oldCabinet('objects/change_systems_alert', ['list'], ({ user: { oldHome }, params: { list } }) => {
    if (!Array.isArray(list) || !list.length) return refuseOld('malformed');
    const changes = list.map((entry) => {
      const { id_system: id = null, ...fields } = isJsonMap(entry) ? entry : {};
      const isValid = Object.entries(fields).every(([name, value]) => alertFields[name]?.(value));
      if (!isValid || !Object.keys(fields).length) throw refuseOld('malformed');
      if (!oldHome.objects.has(Number(id))) throw refuseOld('notFound');
      return [Number(id), fields] as const;
    });
    for (const [id, fields] of changes) oldHome.setAll(id, fields);
    return {};
  });
}

/** Push settings, by the phone's id at its push service. Reading them also registers the phone. */
function pushSettings(cloud: Cloud) {
  const settingsOf = perAccount(() => new Map<string, JsonMap>());
  const defaultSettings = () => Object.fromEntries(pushKinds.map((name) => [name, Number(name !== 'normal_events')]));
  const phoneIdIn = ({ player_id: id }: JsonMap) => {
    if (typeof id !== 'string' || !id) throw refuseOld('malformed', { name: 'player_id' });
    return id;
  };
  cloud.oldCabinet('user/get_push_settings', ['player_id'], ({ user, params }) => {
    const id = phoneIdIn(params);
    cloud.pushes.register(id, user);
    user.oldHome.journal.onNotice = ({ text }) => cloud.pushes.send(user, { title: 'QelvoControl', body: text });
    const settings = settingsOf(user).get(id) ?? defaultSettings();
    settingsOf(user).set(id, settings);
    return { settings };
  });
  cloud.oldCabinet('user/set_push_settings', ['player_id', 'settings'], ({ user, params }) => {
    const id = phoneIdIn(params);
    const { settings } = params;
    const isValid = isJsonMap(settings) && pushKinds.every((name) => typeof settings[name] === 'boolean');
    if (!isValid || Object.keys(settings).length !== pushKinds.length) return refuseOld('malformed');
    settingsOf(user).set(id, Object.fromEntries(pushKinds.map((name) => [name, Number(settings[name])])));
    return {};
  });
}

/** Event journals. Times are the controller's local time in milliseconds, written as if it were UTC. */
function journals(cloud: Cloud) {
  const periodIn = ({ timestamp_raraz: from, timestamp_end: to }: JsonMap) => {
    if (!Number.isInteger(from) || !Number.isInteger(to)) throw refuseOld('malformed');
    return [Number(from) - clockOffset, Math.min(Number(to) - clockOffset, Date.now())] as const;
  };
  const eventPage = (params: JsonMap, events: OldEvent[]) => {
    const from = Number(params.list_raraz ?? 0);
    const pageEvents = events.slice(from, from + Number(params.list_amount ?? 1000));
    return { events: pageEvents.map(({ text, time }) => ({ text, timestamp: time + clockOffset })) };
  };
  const codesIn = (value: Json | undefined): Json[] => {
    if (value !== undefined && !(Array.isArray(value) && value.every(Number.isInteger))) throw refuseOld('malformed');
    return value ?? [];
  };

  // Without devices, all events of the controller; with filters, those of the wanted categories
  cloud.oldCabinet('history/events_history', eventParams, ({ user: { oldHome }, params }) => {
    const [from, to] = periodIn(params);
    const { system_id: system, device_ids: devices } = params;
    const filters = { call_sms: params.call_sms, mail: params.mail, system_event: params.system_event };
    const isFiltered = Object.values(filters).some((codes) => codes !== undefined);
    if (system === undefined && (isFiltered || devices === undefined)) return refuseOld('malformed');
    const isRequested = ({ category }: OldEvent) => {
      if (!isFiltered) return devices === undefined;
      return category !== undefined && codesIn(filters[category.filter]).includes(category.code);
    };
    const systemEvents = system === undefined ? [] : oldHome.journal.eventsOfSystem(Number(system), from, to);
    const records = codesIn(devices).map((id) => oldHome.objects.get(Number(id))?.json);
    const objectEvents = records.flatMap((record) => (record ? oldHome.journal.eventsOfObject(record, from, to) : []));
    return eventPage(
      params,
      [...systemEvents.filter(isRequested), ...objectEvents].toSorted((one, other) => other.time - one.time),
    );
  });
  cloud.oldCabinet('history/program_events', ['program_id', ...pageParams], ({ user: { oldHome }, params }) => {
    const record = oldHome.objects.get(Number(params.program_id))?.json;
    return record
      ? eventPage(params, oldHome.journal.eventsOfObject(record, ...periodIn(params)))
      : refuseOld('notFound');
  });
}

/** Sent notifications, news, and people who have asked the user for access. */
function notifications(cloud: Cloud) {
  cloud.oldCabinet('GET v1/notifications/history', pageParams, ({ user: { oldHome }, params }) => {
    const { timestamp_raraz: from, timestamp_end: to, list_raraz: offset = 0, list_amount: amount = 40 } = params;
    if (![from, to, offset, amount].every(Number.isInteger)) return refuseOld('malformed');
    const records = Array.from(oldHome.objects.values(), ({ json }) => json);
    const notices = oldHome.journal.notices(records, 1000 * Number(from), Math.min(1000 * Number(to), Date.now()));
    return {
      notifications: notices.slice(Number(offset), Number(offset) + Number(amount)).map(({ text, time, objectId }) => {
        const { id, name, id_system, cloud_type, system_name } = oldHome.get(objectId) ?? {};
        return { text, created_at: Math.floor(time / 1000), data: { id, name, id_system, cloud_type, system_name } };
      }),
    };
  });
  cloud.oldCabinet('news/list_news', ['news_for_all', 'list_raraz', 'list_amount'], ({ user, params }) => {
    const now = Math.floor(Date.now() / 1000);
    const invitations = oldPeopleOf(user).invitations.map(({ email, since }) => ({
      type_news: 3,
      theme: 'Invitation',
      news_time: since,
      description: '',
      data: email,
    }));
    const news: AnswerMap[] = [
      ...invitations,
      {
        type_news: 1,
        theme: 'Firmware 2.6.12',
        news_time: now - 50 * hour,
        description: 'Radio devices keep their connection better, and the boiler’s errors are told by name.',
      },
      {
        type_news: 2,
        theme: 'Maintenance of the cloud',
        news_time: now - 200 * hour,
        description: 'On Sunday from 2 to 4 in the morning controllers work by themselves.',
      },
    ];
    const from = Number(params.list_raraz ?? 0);
    return { list: news.slice(from, from + Number(params.list_amount ?? news.length)) };
  });
  cloud.oldCabinet('GET v1/notifications/friend_invites', [], ({ user }) => ({
    invites: oldPeopleOf(user).invitations.map(({ id, email, message, since }) => ({
      theme: 'Invitation',
      created_at: since,
      data: { email, message, id_user: id },
    })),
  }));
  const respondToInvitation =
    (isAccepted: boolean) =>
    ({ user, params }: Exchange) =>
      answerInvitation(user, Number(params.id_user), isAccepted) ? {} : refuseOld('notFound');
  cloud.oldCabinet('user/confirm_add_friendly_user', ['id_user'], respondToInvitation(true));
  cloud.oldCabinet('user/avoidance_from_add_friendly_user', ['id_user'], respondToInvitation(false));
}
