import { programmeCommands } from '../../api/old/commands';
import { readJsonPath } from '../../json/read';
import { SecurityProgrammeRecord } from '../../model/old/records/programmes';
import type { Notices } from '../../notices';
import { translate } from '../../texts/translate';
import type { ObjectHolder } from './objectHolder';

/** The state of a guard that has no sensors yet. */
const notSetUp = 111;
/** Up to this delay, in seconds, the house counts as armed at once. */
export const shortDelay = 5;

/** 0 while the house isn't guarded, 1 while it is. */
export function guardState({ record }: ObjectHolder): number {
  return (record instanceof SecurityProgrammeRecord && record.guardState) || 0;
}

export const isArmed = (holder: ObjectHolder): boolean => guardState(holder) === 1;

/** The guards that were switched within the last second. */
const justToggled = new WeakSet<ObjectHolder>();

/**
 * Arms or disarms the house, and tells the user how long that takes or why it isn't possible. Ignores a second press
 * within a second: many people double-click, and the second press would undo the first.
 */
export function toggleGuard(holder: ObjectHolder, notices: Notices): void {
  if (justToggled.has(holder)) return;
  const { record } = holder;
  const isOff = guardState(holder) === 0;
  if (isOff && readJsonPath(['lk', 'state'], record.json, 'integer') === notSetUp)
    return notices.show({
      title: translate('Программа охраны не настроена'),
      details: translate('Настройте программу, выбрав охранные датчики в настройках программы'),
      tone: 'error',
    });
  const delay = (record instanceof SecurityProgrammeRecord && record.armDelay) || 0;
  justToggled.add(holder);
  setTimeout(() => justToggled.delete(holder), 1000);
  void setArmed(holder, !isArmed(holder), delay).then((isTaken) => {
    if (!isTaken || !isOff || delay <= 0 || !isArmed(holder)) return;
    notices.show({
      title: translate('Команда отправлена. Постановка на охрану произойдет через {} сек.', delay),
      details: translate('см. настройки программы охрны "{}"', record.name),
      tone: 'success',
    });
  });
}

function setArmed(holder: ObjectHolder, isOn: boolean, delay: number): Promise<boolean> {
  const state = Number(isOn);
  // Until the delay is over, all snapshots say that the house isn't guarded.
  const hasLongDelay = isOn && delay > shortDelay;
  return holder.change(
    {
      'config.flags.security_active': state,
      ...(!hasLongDelay && { 'lk.state_name': translate(isOn ? 'На охране' : 'Снят с охраны') }),
    },
    programmeCommands.security,
    { security_active: state },
    0,
    hasLongDelay ? { seconds: delay + 30 } : { staleSnapshots: 1 },
  );
}
