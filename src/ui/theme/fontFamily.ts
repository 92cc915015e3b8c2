/** Returns the CSS families of a font. Its Cyrillic letters have a family of their own, as in `theme.css`. */
export const fontFamily = (name: string): string => `${name}, '${name} Cyrillic', system-ui, sans-serif`;
