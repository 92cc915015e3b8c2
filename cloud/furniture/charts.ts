import type { Home } from '../home';
import { house } from '../sampleIds';

const leak = 44;
const door = 45;
const humidity = 301;

export function ann(home: Home) {
  home.put(21_001, 0x2001001, 'Alarms', house, { 'settings.sensors': [leak, door, humidity] });
}
