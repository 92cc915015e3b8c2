import { bind, type Bound } from '../../bound';
import type { JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { isLockedByProgramme } from '../../model/old/controller';
import { isSocket, outputCode, socketStates } from '../../model/old/outputCode';
import { deviceStates } from '../../model/old/records/devices';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import type { Notices } from '../../notices';
import { translate } from '../../texts/translate';
import type { ObjectHolder } from './objectHolder';

export type OutputState = 'on' | 'off' | 'impulse' | 'error' | 'disconnected';

const states: Readonly<Record<number, OutputState>> = {
  [deviceStates.pulse]: 'impulse',
  [deviceStates.off]: 'off',
  [deviceStates.on]: 'on',
  [deviceStates.error]: 'error',
  [deviceStates.offline]: 'disconnected',
};

/** The present state of a switched output; undefined if it isn't known. */
export const outputState = (record: ObjectRecord): OutputState | undefined => states[outputCode(record) ?? 0];

/** The number of seconds after which the output switches itself off; undefined or 0 if it stays on. */
export function outputDelay(record: ObjectRecord): number | undefined {
  return readJsonPath(['config', 'delay_lk'], record.json, 'integer');
}

/** Switches an output on or off, or tells the user why that isn't possible. */
export function switchOutput(holder: ObjectHolder, isOn: boolean, notices: Notices): void {
  const { record } = holder;
  const state = outputState(record);
  if (isLockedByProgramme(record)) {
    const title = translate('Устройство используется в программе и не может управляться вручную');
    return notices.show({ title, tone: 'error' });
  }
  if (state !== 'on' && state !== 'off') {
    const title = state === 'disconnected' ? 'No connection to the device' : 'Device state is unknown';
    return notices.show({ title: translate(title), tone: 'error' });
  }
  const delay = outputDelay(record);
  const params: JsonMap = { state: isOn };
  if (isOn && delay !== undefined) params.delay = delay;
  const codes = isSocket(record) ? socketStates : deviceStates;
  // Once the output has switched itself off, the cloud's snapshots are right.
  const held = isOn && delay ? { seconds: Math.min(delay, 20) } : undefined;
  const values = { 'state.state.val': isOn ? codes.on : codes.off, 'lk.state_name': translate(isOn ? 'On' : 'Off') };
  void holder.change(values, 'send_device_state', params, 0, held);
}

/** Binds the switch of an output. */
export function bindOutput(holder: ObjectHolder, notices: Notices): Bound<boolean> {
  return bind(
    () => outputState(holder.record) === 'on',
    (isOn) => switchOutput(holder, isOn, notices),
  );
}

/** Sets after how many seconds the output switches itself off; with 0 it stays on. Doesn't switch it now. */
export function setOutputDelay(holder: ObjectHolder, seconds: number): void {
  void holder.change({ 'config.delay_lk': seconds }, 'send_device_state', { delay: String(seconds) });
}
