/** Values of "state.status" of a controller that is temporarily unavailable. */
export const offline = 0;
export const syncing = 19;
export const updating = 21;
