/** The storage key of the signed-in account. The built page reads it too, to preload the home's files. */
export const accountKey = 'qelvo_user_v1';
