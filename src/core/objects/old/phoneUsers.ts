import { programmeCommands } from '../../api/old/commands';
import type { Bound } from '../../bound';
import type { JsonMap } from '../../json/json';
import { mergeChanges } from '../../json/merge';
import { readJsonPath } from '../../json/read';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { NotificationProgrammeRecord, PhoneUserRecord } from '../../model/old/records/programmes';
import { bindDevice } from './deviceSetting';
import type { ObjectHolder } from './objectHolder';

/** A person whom a controller calls and writes to, and on which occasions. */
export interface PhoneUser {
  name: string;
  phone: string;
  hasCalls: boolean;
  hasReports: boolean;
  hasSecurityTexts: boolean;
  hasTexts: boolean;
}

/** The number of places in the controller's table. */
const slotCount = 10;
const slotPath = (slot: number) => `config.usr_tel.${slot}`;

/** Whether a controller calls and writes to anybody at all. */
export function bindPhoneNotices(holder: ObjectHolder): Bound<boolean> {
  return bindDevice(holder, {
    at: 'config.cfg_gnotif',
    type: 'flag',
    command: programmeCommands.notification,
    missing: false,
  });
}

export function phoneUsersOf({ record }: ObjectHolder): readonly PhoneUserRecord[] {
  return record instanceof NotificationProgrammeRecord ? record.phoneUsers : [];
}

export function readPhoneUser(user: PhoneUserRecord): PhoneUser {
  return {
    name: readJsonPath(['name'], user.json, 'text') ?? '',
    phone: user.phone ?? '',
    hasCalls: user.callOnAlarm === 1,
    hasReports: user.smsPeriod === 1,
    hasSecurityTexts: user.securitySms === 1,
    hasTexts: user.smsOnAlarm === 1,
  };
}

/** The person at a place of the table as the cloud reports him, without the edits on this phone. */
export function reportedPhoneUser(holder: ObjectHolder, slot: number): PhoneUser | undefined {
  const storedUser = readJsonPath([], holder.storedAt(slotPath(slot)), 'map');
  return storedUser && readPhoneUser(new PhoneUserRecord(storedUser, slot));
}

/** A free place of the table; undefined if it is full. */
export function freeSlot(holder: ObjectHolder): number | undefined {
  const takenSlots = phoneUsersOf(holder).map(({ slot }) => slot);
  const freeSlots = Array.from({ length: slotCount }, (_, slot) => slot).filter((slot) => !takenSlots.includes(slot));
  // Prefers a place that is free in the cloud, too: another phone may have filled one that was emptied here.
  return freeSlots.find((slot) => !holder.storedAt(slotPath(slot))) ?? freeSlots[0];
}

/** Saves a person at a place of the table. False after a failure, which restores the old entry and tells the user. */
export function savePhoneUser(holder: ObjectHolder, slot: number, user: PhoneUser): Promise<boolean> {
  const path = slotPath(slot);
  const storedUser = readJsonPath([], holder.valueAt(path), 'map');
  const userBefore = storedUser && readPhoneUser(new PhoneUserRecord(storedUser, slot));
  return holder.changeWhole(
    path,
    // Unchanged values keep their stored form: in another form they would count as changed.
    mergeChanges(userBefore && storedForm(userBefore), storedForm(user), storedUser)!,
    'send_phone_data_notification_program_3x_system',
    (whole) => {
      const mergedUser = readPhoneUser(new PhoneUserRecord(whole as JsonMap, slot));
      return { number: slot, name: mergedUser.name, phone: mergedUser.phone, ...flagsOf(mergedUser) };
    },
  );
}

const storedForm = (user: PhoneUser): JsonMap => ({ name: user.name, phone_number: user.phone, ...flagsOf(user) });

const flagsOf = (user: PhoneUser) => ({
  sms_alarm: Number(user.hasTexts),
  call_alarm: Number(user.hasCalls),
  period_sms: Number(user.hasReports),
  scurity_sms: Number(user.hasSecurityTexts),
});

/** Removes a person, unless somebody else has the place by now. */
export async function removePhoneUser(holder: ObjectHolder, { id, name }: Pick<ObjectRecord, 'id' | 'name'>) {
  if (!phoneUsersOf(holder).some((user) => user.slot === id && user.name === name)) return;
  await holder.change({ [slotPath(id)]: null }, 'delete_phone_notification_program_3x_system', { number: id });
}
