import type { TextControl } from '../../core/catalog/controls';
import { textByteLimit } from '../../core/objects/settingRules';
import { type InputFilter, limitText } from '../../ui/fields/inputFilters';

/** Limits a field to the characters and length that the controller accepts. */
export function textFilter({ path, maxLength, allowed }: TextControl, type: number): InputFilter {
  const limitLength = limitText({ characters: maxLength, bytes: textByteLimit(path, type) });
  const removeForbidden = (text: string) =>
    allowed ? [...text].filter((character) => allowed.test(character)).join('') : text;
  return (before, after) => {
    const text = removeForbidden(after.text);
    if (text === after.text) return limitLength(before, after);
    const caret = removeForbidden(after.text.slice(0, after.end)).length;
    return limitLength(before, { text, start: caret, end: caret });
  };
}
