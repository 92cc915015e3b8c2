import { bind, type Bound } from '../bound';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { isHeldByProgramme } from '../model/controller';
import { kindCodeOf } from '../model/kinds';
import type { ObjectRecord } from '../model/records/objectRecord';
import type { Notices } from '../notices';
import { translate } from '../texts/translate';
import type { ObjectHolder } from './objectHolder';

export type OutputState = 'on' | 'off' | 'impulse' | 'error' | 'disconnected';

type States = Readonly<Record<number, OutputState>>;

const states: States = { 2: 'impulse', 30: 'off', 31: 'on', 254: 'error', 255: 'disconnected' };
/** The wireless socket has codes of its own. */
const socket = 6944;
const socketStates: States = { 1: 'disconnected', 3: 'off', 4: 'on' };

const isSocket = (record: ObjectRecord) => kindCodeOf(record) === socket;

/** What a switched output does now; undefined while nobody knows. */
export function outputState(record: ObjectRecord): OutputState | undefined {
  const read = (...keys: string[]) => readJsonPath(keys, record.json, 'integer');
  if (isSocket(record) && read('connection') === 0) return 'disconnected';
  const code = read('state', 'state', 'val') ?? read('state', 'state', 'code');
  return code === undefined ? undefined : (isSocket(record) ? socketStates : states)[code];
}

/** After so many seconds the output switches itself off; undefined or 0 when it stays on. */
export function outputDelay(record: ObjectRecord): number | undefined {
  return readJsonPath(['config', 'delay_lk'], record.json, 'integer');
}

/** Switches an output on or off, or says why it can't be. */
export function switchOutput(holder: ObjectHolder, isOn: boolean, notices: Notices): void {
  const { record } = holder;
  const state = outputState(record);
  if (isHeldByProgramme(record)) {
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
  const [off, on] = isSocket(record) ? [3, 4] : [30, 31];
  void holder.change({ 'state.state.val': isOn ? on! : off! }, 'send_device_state', params);
}

/** The switch of an output, wherever it stands. */
export function bindOutput(holder: ObjectHolder, notices: Notices): Bound<boolean> {
  return bind(
    () => outputState(holder.record) === 'on',
    (isOn) => switchOutput(holder, isOn, notices),
  );
}

/** From now on the output switches itself off after so many seconds; 0 lets it stay on. Nothing is switched. */
export function setOutputDelay(holder: ObjectHolder, seconds: number): void {
  void holder.change({ 'config.delay_lk': seconds }, 'send_device_state', { delay: String(seconds) });
}
