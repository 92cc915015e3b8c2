import { auth } from './areas/auth';
import { live } from './areas/live';
import { objects } from './areas/objects';
import { userSettings } from './areas/userSettings';
import { Cloud } from './cloud';

/** A cloud with its homes and accounts; the first one is for whoever starts the app. */
export function createCloud(): Cloud {
  const cloud = new Cloud();
  for (const area of [auth, live, objects, userSettings]) area(cloud);
  cloud.addAccount('ann@home.test', 'warm-house-1', ['new', 'old']);
  return cloud;
}
