/** State codes of devices in the old cabinet. */
export const oldStates = {
  aboveLimit: 1,
  belowLimit: 3,
  normal: 5,
  alarm: 10,
  off: 30,
  on: 31,
  noConnection: 255,
} as const;

/** A wireless socket has state codes of its own. */
export const socketStates = { off: 3, on: 4 } as const;

/** States of a contact at an input of a measuring block. */
export const inputStates = { open: 9, closed: 10 } as const;

/** The types of objects that need more than their entry in "kinds.ts" of the app. */
export const oldTypes = {
  controller: 14727,
  wirelessSocket: 6944,
  temperatureSensor: 1889,
  humiditySensor: 1569,
  batterySensor: 321,
  carbonMonoxideSensor: 1539,
  roomProgramme: 32775,
  boilerCircuit: 32777,
  mixingCircuit: 32778,
  directCircuit: 32780,
  hotWaterCircuit: 32781,
} as const;
