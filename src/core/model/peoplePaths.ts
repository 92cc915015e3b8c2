/** Paths of the new cabinet's lists of people whom the user shares with. */
export const peoplePaths = { friends: 'access/friends', technicians: 'access/tech' };
