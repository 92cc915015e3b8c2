/** Where the device keeps who is signed in. The build knows it too: the page asks for the home's files by it. */
export const accountKey = 'qelvo_user_v1';
