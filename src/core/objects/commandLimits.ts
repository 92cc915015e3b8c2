import type { JsonMap } from '../json/json';
import {
  boilerModelCommand,
  boilerProtocolCommand,
  joinWifiCommand,
  makeBackupCommand,
  pairDeviceCommand,
  rebootCommand,
  resetBoilerErrorCommand,
  resetCommand,
  restoreBackupCommand,
  scanWifiCommand,
  selectModeCommand,
  setpointCommand,
  settingsCommand,
  shiftSetpointCommand,
  switchCommand,
  takePhotoCommand,
  updateFirmwareCommand,
  updateSystemCommand,
} from '../model/commandCodes';

/** The commands for which the cloud takes a time limit. */
const timeLimitedCommands: ReadonlySet<number> = new Set([
  settingsCommand,
  pairDeviceCommand,
  resetBoilerErrorCommand,
  switchCommand,
  selectModeCommand,
  boilerModelCommand,
  rebootCommand,
  resetCommand,
  // Neither the app nor its catalog sends this one.
  41,
  shiftSetpointCommand,
  setpointCommand,
  boilerProtocolCommand,
  takePhotoCommand,
]);
const oneMinuteCommands: ReadonlySet<number | undefined> = new Set([
  ...timeLimitedCommands,
  scanWifiCommand,
  joinWifiCommand,
]);
const twoMinuteCommands: ReadonlySet<number | undefined> = new Set([
  makeBackupCommand,
  restoreBackupCommand,
  updateFirmwareCommand,
  updateSystemCommand,
]);

/** How long the result of a command may take, in milliseconds. */
export function resultLimit(code: number | undefined): number {
  const seconds = oneMinuteCommands.has(code) ? 60 : twoMinuteCommands.has(code) ? 120 : 300;
  return (135 + seconds) * 1000;
}

export function commandBody(code: number, payload: JsonMap): JsonMap {
  return {
    command: code,
    ...(Object.keys(payload).length > 0 && { payload }),
    ...(timeLimitedCommands.has(code) && { timeout: 60 }),
  };
}
