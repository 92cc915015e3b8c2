/** The servers that every build has to name. The build itself sees to it. */
export const neededServers = ['newCabinet', 'oldCabinet', 'admin', 'files'] as const;
