/** The working modes of heating programmes and circuits in the new cabinet. */
export const offMode = 0;
export const economyMode = 1;
export const standardMode = 2;
export const comfortMode = 3;
export const summerMode = 4;
export const requestMode = 5;
export const scheduleMode = 6;
