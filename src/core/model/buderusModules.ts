/**
 * Names of the modules that a slot of a Buderus control unit can hold, by module code. 0 and 1 mean that there is none.
 */
export const buderusModules: Readonly<Record<number, string>> = {
  2: 'ZM432',
  3: 'FM442',
  4: 'FM441',
  5: 'FM447',
  6: 'ZM432',
  7: 'FM445',
  8: 'FM451',
  9: 'FM454',
  10: 'ZM424',
  11: 'UBA',
  12: 'FM452',
  13: 'FM448',
  14: 'ZM433',
  15: 'FM446',
  16: 'FM443',
  22: 'FM458',
  24: 'ZM434',
};
