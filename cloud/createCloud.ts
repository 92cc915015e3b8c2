import { Cloud } from './cloud';
import { fixturesOf } from './fixtures';

type Area = (cloud: Cloud) => void;

// Each file adds the routes of one area, by a function of its own name.
const areaFiles = import.meta.glob<Record<string, Area>>(['./areas/*.ts', '!**/*.test.ts'], { eager: true });

/**
 * Creates a stand-in cloud with its sample accounts.
 * @param fixtures the files of the folder "fixtures" that fill the homes; by default all, with [] none
 */
export function createCloud(fixtures?: readonly string[]): Cloud {
  const fixtureFiles = fixturesOf(fixtures);
  const cloud = new Cloud(fixtureFiles);
  for (const [path, area] of Object.entries(areaFiles)) area[path.slice('./areas/'.length, -3)]!(cloud);
  cloud.addAccount('ann@home.test', 'warm-house-1', ['new', 'old']);
  cloud.addAccount('otto@home.test', 'warm-house-2', ['old']);
  cloud.addAccount('ada@home.test', 'warm-house-3', ['admin', 'old']);
  if (fixtureFiles.length) {
    // Their homes hold only what the fixtures add.
    cloud.addAccount('vera@home.test', 'warm-house-4', ['new'], []);
    cloud.addAccount('mila@home.test', 'warm-house-5', ['new'], []);
  }
  return cloud;
}
