import type { JsonMap } from '../../src/core/json/json';
import type { Home } from '../home';
import type { OldHome } from '../oldHome';

const house = 412;
/** Vera as Ann's friends have her, and Ann's account. */
const veraAsFriend = 502;
const annsAccount = 100;

export function ann(home: Home) {
  home.share(house, veraAsFriend, 2);
}

/** Ann's house, to use but not to set up. */
export function vera(home: Home) {
  const shared: JsonMap = { access: { permission: 2, sharing: 2 } };
  home.put(house, 0x1001006, 'House', house, { ...shared, serial_number: 'QC40-000412' });
  home.put(33, 0x100c001, 'Living room', house, { ...shared, 'state.value': 21.4 });
  home.put(602, 0x1014001, 'Garden lights', house, { ...shared, 'state.status': 6 });
  home.put(640, 0x2005001, 'Heating', house, shared);
  home.owners.set(house, annsAccount);
}

/** The plumber may look at the pump. */
export function otto(home: OldHome) {
  home.set(3102, 'lk.share_status', 3);
}
