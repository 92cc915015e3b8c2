/** Where the new cabinet keeps the people whom the user shares with. */
export const peoplePaths = { friends: 'access/friends', technicians: 'access/tech' };
