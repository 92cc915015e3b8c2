import { Cloud } from './cloud';
import { furnitureOf } from './furniture';

type Area = (cloud: Cloud) => void;

// Each file adds requests, by the function of its name.
const files = import.meta.glob<Record<string, Area>>(['./areas/*.ts', '!**/*.test.ts'], { eager: true });

/**
 * A cloud with its homes and accounts; the first one is for whoever starts the app.
 * @param furniture the files of that folder which furnish the homes; all of them unless named, with [] none
 */
export function createCloud(furniture?: readonly string[]): Cloud {
  const chosen = furnitureOf(furniture);
  const cloud = new Cloud(chosen);
  for (const [path, area] of Object.entries(files)) area[path.slice('./areas/'.length, -3)]!(cloud);
  cloud.addAccount('ann@home.test', 'warm-house-1', ['new', 'old']);
  cloud.addAccount('otto@home.test', 'warm-house-2', ['old']);
  cloud.addAccount('ada@home.test', 'warm-house-3', ['admin', 'old']);
  if (chosen.length) {
    // Their homes hold what the files bring, and nothing else.
    cloud.addAccount('vera@home.test', 'warm-house-4', ['new'], []);
    cloud.addAccount('mila@home.test', 'warm-house-5', ['new'], []);
  }
  return cloud;
}
