import { sampleObjects } from '../furnish';
import type { Home } from '../home';
import type { OldHome } from '../oldHome';
import { house, houseHeating } from '../sampleIds';

/** Vera's id among Ann's friends, and the id of Ann's account. */
const veraAsFriend = 502;
const annsAccount = 100;
/** The living room, the garden lights, the heating with its circuits. */
const seenByVera = [house, 33, 602, houseHeating, 652, 641, 647];

export function ann(home: Home) {
  home.share(house, veraAsFriend, 2);
}

/** A part of Ann's house, shared for use but not for setup. */
export function vera(home: Home) {
  for (const object of sampleObjects())
    if (seenByVera.includes(Number(object.id))) home.add({ ...object, access: { permission: 2, sharing: 2 } });
  home.owners.set(house, annsAccount);
}

/** The plumber may look at the pump. */
export function otto(home: OldHome) {
  home.set(3102, 'lk.share_status', 3);
}
