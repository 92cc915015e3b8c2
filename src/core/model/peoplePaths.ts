/** Paths of the new cabinet's lists of people whom the user shares with. */
export const peoplePaths = { friends: 'access/friends', technicians: 'access/tech' };

/** The state of the request between the user and such a person, as the cloud numbers it. */
export const statusCodes = { incoming: 0, accepted: 1, rejected: 2, outgoing: 3 };
