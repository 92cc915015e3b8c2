import { Cloud } from './cloud';
import { furnitureOf } from './furniture';

type Area = (cloud: Cloud) => void;

// Each file adds the routes of one area, by a function of its own name.
const areaFiles = import.meta.glob<Record<string, Area>>(['./areas/*.ts', '!**/*.test.ts'], { eager: true });

/**
 * Creates a stand-in cloud with its sample accounts.
 * @param furniture the files of the folder "furniture" that furnish the homes; by default all, with [] none
 */
export function createCloud(furniture?: readonly string[]): Cloud {
  const furnitureFiles = furnitureOf(furniture);
  const cloud = new Cloud(furnitureFiles);
  for (const [path, area] of Object.entries(areaFiles)) area[path.slice('./areas/'.length, -3)]!(cloud);
  cloud.addAccount('ann@home.test', 'warm-house-1', ['new', 'old']);
  cloud.addAccount('otto@home.test', 'warm-house-2', ['old']);
  cloud.addAccount('ada@home.test', 'warm-house-3', ['admin', 'old']);
  if (furnitureFiles.length) {
    // Their homes hold only what the furniture files add.
    cloud.addAccount('vera@home.test', 'warm-house-4', ['new'], []);
    cloud.addAccount('mila@home.test', 'warm-house-5', ['new'], []);
  }
  return cloud;
}
