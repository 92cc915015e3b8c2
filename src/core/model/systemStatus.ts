/** Some values of "state.status"; the catalog names them all. */
export const offline = 0;
export const connected = 3;
export const malfunction = 4;
export const syncing = 19;
export const updating = 21;
export const waitingForData = 66;
