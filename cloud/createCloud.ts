import { accountSecurity } from './areas/accountSecurity';
import { admin } from './areas/admin';
import { auth } from './areas/auth';
import { board } from './areas/board';
import { history } from './areas/history';
import { live } from './areas/live';
import { maintenance } from './areas/maintenance';
import { monitoring } from './areas/monitoring';
import { objects } from './areas/objects';
import { oldObjects } from './areas/oldObjects';
import { people } from './areas/people';
import { projects } from './areas/projects';
import { references } from './areas/references';
import { schema } from './areas/schema';
import { uploads } from './areas/uploads';
import { userSettings } from './areas/userSettings';
import { Cloud } from './cloud';

const areas = [
  accountSecurity,
  admin,
  auth,
  board,
  history,
  live,
  maintenance,
  monitoring,
  objects,
  oldObjects,
  people,
  projects,
  references,
  schema,
  uploads,
  userSettings,
];

/** A cloud with its homes and accounts; the first one is for whoever starts the app. */
export function createCloud(): Cloud {
  const cloud = new Cloud();
  for (const area of areas) area(cloud);
  cloud.addAccount('ann@home.test', 'warm-house-1', ['new', 'old']);
  cloud.addAccount('otto@home.test', 'warm-house-2', ['old']);
  cloud.addAccount('ada@home.test', 'warm-house-3', ['admin', 'old']);
  return cloud;
}
