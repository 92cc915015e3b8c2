/** A command in hexadecimal digits as it is sent: without blanks. */
export const plainHexCommand = (text: string): string => text.replace(/\s/g, '').toUpperCase();

/** The same for reading: with a blank after each byte. */
export const formatHexCommand = (text: string): string => plainHexCommand(text).replace(/../g, '$& ');
