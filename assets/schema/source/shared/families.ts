/** The codes of the families that other sources refer to. */
export const families = {
  door: 0x1005000,
  motion: 0x1008000,
  contact: 0x100a000,
  temperature: 0x100c000,
  loraAdapter: 0x1011000,
  radioThermostat: 0x1012000,
  relay: 0x1014000,
  socket: 0x1016000,
  valve: 0x1017000,
  mixer: 0x101a000,
  touchKey: 0x101e000,
  keyFob: 0x101f000,
  boiler: 0x1024000,
  wallThermostat: 0x1026000,
  notification: 0x2001000,
  security: 0x2002000,
  schedule: 0x2003000,
  reaction: 0x2004000,
  heating: 0x2005000,
  multiHeating: 0x2006000,
  boilerCircuit: 0x2007000,
  dhwCircuit: 0x2008000,
  mixingCircuit: 0x2009000,
  directCircuit: 0x200a000,
};

/** The devices that a programme can switch. */
export const switchedDevices = [families.relay, families.socket, families.valve];
