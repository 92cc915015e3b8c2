import type { Json, JsonMap } from '../../../json/json';
import { mapEntriesAt, readJsonPath } from '../../../json/read';
import { boolean, integer, number, numberUnless, ObjectRecord, text, withFields } from './objectRecord';

const noReading = 32767;

export class ProgrammeRecord extends withFields(ObjectRecord, { isActive: boolean('config.flags.active') }) {}

/** The older heating programme, whose presets are plain temperatures. Newer ones are read by `settingOf`. */
export class HeatingProgrammeRecord extends withFields(ProgrammeRecord, {
  followsSchedule: (json) => boolean('config.flags.control_from_schedule')(json) ?? false,
  usesOpenTherm: boolean('config.flags.control_opentherm'),
  exists: boolean('config.flags.exist'),
  isInverted: boolean('config.flags.inversion_of_control'),
  pumpDelay: integer('config.pau_therm_del_pump'),
  hysteresis: number('config.pau_therm_hyst'),
  thermNumber: integer('config.pau_therm_num'),
  thermPm: integer('config.pau_therm_pm'),
  comfortPreset: number('config.pau_therm_pre_comf'),
  economyPreset: number('config.pau_therm_pre_eco'),
  standardPreset: number('config.pau_therm_pre_std'),
  ownPreset: number('config.pau_therm_pre_usr'),
  boilerUse: integer('config.pau_therm_pu_boil'),
  pumpUse: integer('config.pau_therm_pu_pump'),
  /** The current target temperature. */
  targetValue: number('config.pau_therm_value'),
  boilerLocalId: integer('config.local_id_boil_device'),
  pumpLocalId: integer('config.local_id_pump_device'),
  sensorLocalId: integer('config.local_id_sensor_temperature'),
  sensorValue: numberUnless('config.sensor_temperature.state.value.val', noReading),
  sensorName: text('config.sensor_temperature.config.name'),
  outdoorValue: numberUnless('config.sensor_environment.state.value.val', noReading),
  outdoorName: text('config.sensor_environment.config.name'),
  /** A mode for each hour of the week. */
  weekSchedule: weekAt('pau_therm_time'),
}) {}

export class SecurityProgrammeRecord extends withFields(ProgrammeRecord, {
  guardState: integer('config.flags.security_active'),
  armDelay: integer('config.arm_del'),
  lightArmDisarm: integer('config.arm_mode_light.arm_disarm'),
  lightMode: integer('config.arm_mode_light.mode'),
  soundArmDisarm: integer('config.arm_mode_sound.arm_disarm'),
  soundMode: integer('config.arm_mode_sound.mode'),
  extendDeviceLocalId: integer('config.local_id_extend_device'),
  lightDeviceLocalId: integer('config.local_id_light_device'),
  soundDeviceLocalId: integer('config.local_id_sound_device'),
  armNotice: integer('config.notif_arm_disarm'),
}) {}

export class SensorReactionRecord extends withFields(ProgrammeRecord, {
  isInverted: integer('config.flags.inverse'),
  /** In seconds. 65535 means until the alarms are reset. */
  alarmDelay: integer('config.pau_alarm_delay'),
}) {}

export class ScheduleProgrammeRecord extends withFields(ProgrammeRecord, {
  /** Off or on for each half hour of the week. */
  weekSchedule: weekAt('pau_shedl_time'),
}) {}

/** Unreadable values become 0, since a value's index stands for its time. */
function weekAt(key: string) {
  return ({ config }: JsonMap): number[] => {
    const week = readJsonPath([key], config, 'list') ?? [];
    return week.map((value) => toInteger(value) ?? 0);
  };
}

const toInteger = (value: Json) => readJsonPath([], value, 'integer');

/** A person whom a controller calls and sends SMS. */
export class PhoneUserRecord extends withFields(ObjectRecord, {
  phone: text('phone_number'),
  callOnAlarm: integer('call_alarm'),
  smsOnAlarm: integer('sms_alarm'),
  smsPeriod: integer('period_sms'),
  securitySms: integer('scurity_sms'),
}) {
  constructor(
    json: JsonMap,
    /** The user's place in the controller's table. */
    readonly slot: number,
  ) {
    super(json);
  }

  override get id(): number {
    return this.slot;
  }

  override get name(): string {
    return super.name || '--no_name--';
  }
}

export class NotificationProgrammeRecord extends withFields(ProgrammeRecord, {
  aliveReports: integer('config.cfg_alive'),
  recall: integer('config.cfg_recal'),
  generalNotices: integer('config.cfg_gnotif'),
  normalNotices: integer('config.cfg_retnorm'),
  phoneUsers: ({ config }) =>
    mapEntriesAt(['usr_tel'], config)
      .filter(([slot]) => /^\d+$/.test(slot))
      .map(([slot, user]) => new PhoneUserRecord(user, Number(slot))),
  /** The hour and minute of the report. */
  aliveReportTime: ({ config }) => (readJsonPath(['cfg_atime'], config, 'list') ?? []).map(toInteger),
}) {}

export interface Script {
  id: string;
  title?: string;
  rules: { id: string; action?: string; /** The device's local id. */ device?: number }[];
}

export class ScriptsProgrammeRecord extends withFields(ProgrammeRecord, {
  activeScriptId: text('state.active'),
  scripts: ({ config }) =>
    mapEntriesAt(['scripts'], config).map(([id, script]): Script => ({
      id,
      title: readJsonPath(['title'], script, 'text'),
      rules: mapEntriesAt(['rules'], script).map(([ruleId, rule]) => ({
        id: ruleId,
        action: readJsonPath(['action'], rule, 'text'),
        device: readJsonPath(['device'], rule, 'integer'),
      })),
    })),
}) {
  /** -1 when none is active. */
  get activeScriptIndex(): number {
    return this.scripts.findIndex(({ id }) => id === this.activeScriptId);
  }
}

/** A placeholder in lists for a programme that is fetched by its local id. */
export class ScriptReferenceRecord extends ProgrammeRecord {
  get targetLocalId(): number | undefined {
    return this.localId === undefined ? undefined : (this.localId & 0xffffff) | 0x5000000;
  }
}
