import type { JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { approach, fluctuating } from './oldDevices';
import type { OldHome } from './oldHome';

/** The initial settings of a mixer, or of the adapter of a mixing unit. */
export const mixerSettings = (setpoint: number): JsonMap => ({
  'config.value': setpoint,
  'config.min': 20,
  'config.max': 60,
  'config.control': { regulation: true },
  'config.full_open_seconds': 120,
  'config.pwm_period_seconds': 20,
  'config.emerg_open_percent': 30,
  'config.pid': factoryPid(),
  'info.hw_version': '2.0',
  'info.boot_fw_version': '1.1',
  'info.fw_version': '3.2',
  firmware_info: { need_upd: false, version: '3.2', version_date: '02.09.2026', description: 'Calmer regulation' },
});
/** Creates a copy for each mixer, since commands change it in place. */
export const factoryPid = (): JsonMap => ({ xp: 25, ti: 30, td: 5 });

/** Simulates a mixer, which keeps the coolant at its setpoint. */
export function simulateMixer(home: OldHome, id: number) {
  const json = home.objects.get(id)?.json;
  const isRegulating = valueIn(json, 'config.control.regulation') === true;
  const target = isRegulating ? Number(valueIn(json, 'config.value') ?? 40) : 22;
  const current = Number(valueIn(json, 'state.agent_value') ?? target);
  const next = approach(current, current < target ? target + 0.3 : target - 0.3);
  const output = isRegulating ? fluctuating(id, 50, 12, 0) : 0;
  home.setAll(id, {
    'state.agent_value': next,
    'state.output_percent': output,
    'state.feedback_percent': Math.max(0, output - 1),
    'state.error': 0,
    'state.uptime': Math.floor(Date.now() / 1000) % 1_000_000,
    'lk.state_name': `${next} °C`,
  });
}
