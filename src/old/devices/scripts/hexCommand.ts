/** Converts a typed hexadecimal command to the form in which it is sent, without spaces. */
export const plainHexCommand = (text: string): string => text.replace(/\s/g, '').toUpperCase();

/** Formats a hexadecimal command for reading, with a space after each byte. */
export const formatHexCommand = (text: string): string => plainHexCommand(text).replace(/../g, '$& ');
