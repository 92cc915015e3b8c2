/** The values of `DeviceRecord.interfaceGroup`. */
export const interfaceGroups = { terminals: 0, wired: 1, radio: 2 } as const;
