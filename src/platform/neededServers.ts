/** The servers that every build has to name; without them the build fails. */
export const neededServers = ['newCabinet', 'oldCabinet', 'admin', 'files'] as const;
