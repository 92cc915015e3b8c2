/** Each font lies in two families, one for its Cyrillic letters. `theme.css` lists them likewise. */
export const fontFamily = (name: string): string => `${name}, '${name} Cyrillic', system-ui, sans-serif`;
