import type { TextControl } from '../../core/catalog/controls';
import { textByteLimit } from '../../core/objects/settingRules';
import { type InputFilter, limitText } from '../../ui/fields/inputFilters';

/** Limits a field to the characters and length that the controller accepts. */
export function textFilter({ path, maxLength, allowed }: TextControl, type: number): InputFilter {
  const fit = limitText({ characters: maxLength, bytes: textByteLimit(path, type) });
  const clean = (text: string) => (allowed ? [...text].filter((character) => allowed.test(character)).join('') : text);
  return (before, after) => {
    const text = clean(after.text);
    if (text === after.text) return fit(before, after);
    const caret = clean(after.text.slice(0, after.end)).length;
    return fit(before, { text, start: caret, end: caret });
  };
}
