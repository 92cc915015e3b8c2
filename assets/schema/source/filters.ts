/** The state groups and device categories of list filters. */
export default {
  stateGroups: [
    { id: 'problem', codes: [4, 8, 15, 16, 21, 22, 25, 55, 57, 60, 62, 63, 64] },
    { id: 'offline', codes: [0, 1] },
    {
      id: 'working',
      codes: [3, 5, 7, 9, 10, 11, 26, 27, 28, 30, 31, 32, 35, 38, 39, 40, 41, 43, 44, 49, 50, 53, 58, 59, 61],
    },
    { id: 'idle', codes: [6, 12, 23, 24, 29, 33, 37, 42, 45, 46, 51, 66] },
    { id: 'transition', codes: [2, 13, 14, 17, 18, 19, 20, 34, 36, 47, 48, 52, 54, 56] },
  ],
  deviceCategories: Object.fromEntries(
    [
      'systems',
      'analogSensors',
      'discreteSensors',
      'controlDevices',
      'boilerAdapters',
      'tmKeys',
      'radioFobs',
      'meters',
      'mixers',
      'loraAdapters',
      'thermostats',
      'measuringBlock8K',
      'interfaceAdapters',
      'batteries',
    ].map((plural, index) => [index + 1, { plural }]),
  ),
};
