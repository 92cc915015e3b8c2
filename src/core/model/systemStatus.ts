/** What "state.status" says of a controller that can't be used for a while. */
export const offline = 0;
export const syncing = 19;
export const updating = 21;
