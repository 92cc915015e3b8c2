/** A field's text and selection. */
export interface Edit {
  text: string;
  start: number;
  end: number;
}

/** Gets a field before and after a key press, paste or drop, and returns what the field is to contain. */
export type InputFilter = (before: Edit, after: Edit) => Edit;

const withCaret = (text: string, caret: number): Edit => ({ text, start: caret, end: caret });
const byteCount = (text: string) => new TextEncoder().encode(text).length;

function whileMatching(pattern: RegExp): InputFilter {
  return (before, after) => (pattern.test(after.text) ? after : before);
}

/** Cleans the text, for example of separators, before `filter` sees it. */
function withoutSeparators(clean: (text: string) => string, filter: InputFilter): InputFilter {
  return (before, after) => {
    const text = clean(after.text);
    if (text === after.text) return filter(before, after);
    return filter(before, withCaret(text, clean(after.text.slice(0, after.end)).length));
  };
}

/** Allows a plus sign only at the start; a second one from a pasted number is dropped. */
export const phoneNumber = withoutSeparators(
  (text) => text.replace(/[\s,.()-]/g, '').replace(/^\+\+/, '+'),
  whileMatching(/^\+?[^+a-zA-Z#/)( *\-,.;]*$/),
);

/** Removes the space that phone keyboards add after a suggested word. */
export const emailText = withoutSeparators(
  (text) => text.trim(),
  (_before, after) => after,
);

/**
 * Allows what can still become a number with these decimals; `readNumber` parses it. A whole number may end with a
 * comma: if only the comma were refused, "45,5" would become 455.
 */
export function numberText(decimals: number, hasMinus: boolean): InputFilter {
  return withoutSeparators(
    (text) => text.replace(/\s/g, ''),
    whileMatching(new RegExp(`^${hasMinus ? '-?' : ''}\\d*([.,]\\d{0,${decimals}})?$`)),
  );
}

/** Refuses input beyond a number of UTF-8 bytes, for names that are stored in a fixed size. */
export function byteLimit(limit: number): InputFilter {
  return (before, after) => (byteCount(after.text) > limit ? before : after);
}

export interface TextLimits {
  characters?: number;
  bytes?: number;
  /** The allowed characters, as written between the brackets of a regular expression. */
  allowed?: string;
}

/** Drops characters that aren't allowed. If the text is then too long, cuts the inserted part and keeps the rest. */
export function limitText({ characters = Infinity, bytes = Infinity, allowed }: TextLimits): InputFilter {
  const forbidden = allowed === undefined ? undefined : new RegExp(`[^${allowed}]`, 'g');
  const clean = (text: string) => (forbidden ? text.replace(forbidden, '') : text);
  const fits = (text: string) => text.length <= characters && byteCount(text) <= bytes;

  /** Returns undefined if the text around the selection has changed too, or is itself too long. */
  const cutInsertion = (before: Edit, text: string): Edit | undefined => {
    const head = clean(before.text.slice(0, before.start));
    const tail = clean(before.text.slice(before.end));
    const unselected = head + tail;
    const isInsertion = text.length >= unselected.length && text.startsWith(head) && text.endsWith(tail);
    if (!isInsertion || !fits(unselected)) return undefined;
    const inserted = text.slice(head.length, text.length - tail.length);
    const keptPart = truncate(inserted, characters - unselected.length, bytes - byteCount(unselected));
    return withCaret(head + keptPart + tail, head.length + keptPart.length);
  };

  return (before, after) => {
    const text = clean(after.text);
    if (text === after.text && fits(text)) return after;
    const caret = clean(after.text.slice(0, after.end)).length;
    if (fits(text)) return withCaret(text, caret);
    const shortText = truncate(text, characters, bytes);
    return cutInsertion(before, text) ?? withCaret(shortText, Math.min(caret, shortText.length));
  };
}

/** Never splits a character. */
function truncate(text: string, characters: number, bytes: number): string {
  let end = 0;
  let room = bytes;
  for (const character of text) {
    room -= byteCount(character);
    if (end + character.length > characters || room < 0) break;
    end += character.length;
  }
  return text.slice(0, end);
}

const withDigits = (text: string) => text.toUpperCase().replace(/[OО]/g, '0').replaceAll('I', '1');

/** For a code typed from a label: letters that look like digits become digits. */
export const labelCode: InputFilter = (before, after) => {
  const typedText = withDigits(after.text);
  const text = typedText.replace(/[^0-9A-Z]/g, '');
  return { ...(text.length < typedText.length ? before : after), text };
};

/** For a serial number, written as "XXXX-XXXX-XXXX". The strict form has no I, O, U or V, and accepts an IMEI too. */
export function serialNumber(isStrict: boolean): InputFilter {
  return (_before, after) => {
    const code = withDigits(after.text).replace(isStrict ? /[^0-9A-HJ-NP-TW-Z]/g : /[^0-9A-Z]/g, '');
    const text =
      isStrict && /^\d{13,}$/.test(code) ? code.slice(0, 15) : code.slice(0, 12).replace(/.{4}(?=.)/g, '$&-');
    return withCaret(text, text.length);
  };
}
