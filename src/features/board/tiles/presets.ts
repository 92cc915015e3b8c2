// The ids of presets in the catalog and in stored tiles, named after the kind of tile. For other kinds, size and chart
// alone decide on the look.

export const boilerBurner = 1;
export const boilerTemperature = 2;
export const boilerModes = 3;
export const boilerGauge = 4;
export const boilerDiagnostics = 10;
export const boilerHotWater = 20;
export const boilerHotWaterChart = 21;
export const boilerHeating = 22;
export const boilerHeatingChart = 23;
export const boilerModulation = 24;
export const boilerHeatingGauge = 25;

export const buderusSmall = 1;
export const buderusWide = 2;
export const buderusLarge = 3;

export const circuitValues = 1;
export const circuitControls = 2;
export const circuitControlsChart = 3;
export const circuitCoolant = 4;
export const circuitCoolantChart = 5;

export const energyReading = 1;
export const energyFlow = 2;
export const energyDetails = 3;
export const energyMonth = 4;
export const energyPower = 5;

export const mixerSensor = 1;
export const mixerSensorChart = 2;
export const mixerBrief = 3;
export const mixerRow = 4;
export const mixerDetails = 5;
export const mixerRowChart = 6;
export const mixerDetailsChart = 7;

export const multiCircuitMode = 1;
export const multiCircuitModes = 2;
export const multiCircuitCircuits = 3;

export const systemCloud = 1;
export const systemMessages = 2;
export const systemBalance = 3;
export const systemLinks = 4;
export const systemFreshBalance = 5;
