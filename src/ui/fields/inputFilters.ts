/** A field's text and what is selected in it. */
export interface Edit {
  text: string;
  start: number;
  end: number;
}

/** Takes a field as it was and as a key, a paste or a drop would leave it; gives what it shall hold. */
export type InputFilter = (before: Edit, after: Edit) => Edit;

const withCaret = (text: string, caret: number): Edit => ({ text, start: caret, end: caret });
const byteCount = (text: string) => new TextEncoder().encode(text).length;

function whileMatching(pattern: RegExp): InputFilter {
  return (before, after) => (pattern.test(after.text) ? after : before);
}

/** Takes away what only separates the digits of a pasted number. */
function withoutSeparators(clean: (text: string) => string, filter: InputFilter): InputFilter {
  return (before, after) => {
    const text = clean(after.text);
    if (text === after.text) return filter(before, after);
    return filter(before, withCaret(text, clean(after.text.slice(0, after.end)).length));
  };
}

/** A plus sign may only stand in front, where a pasted number brings its own. */
export const phoneNumber = withoutSeparators(
  (text) => text.replace(/[\s,.()-]/g, '').replace(/^\+\+/, '+'),
  whileMatching(/^\+?[^+a-zA-Z#/)( *\-,.;]*$/),
);

/** Phones add a blank after each word that they suggest. */
export const emailText = withoutSeparators(
  (text) => text.trim(),
  (_before, after) => after,
);

/**
 * What can still become a number with so many decimals; `readNumber` reads it. A whole one may end with a comma: were
 * that refused alone, "45,5" would become 455.
 */
export function numberText(decimals: number, hasMinus: boolean): InputFilter {
  return withoutSeparators(
    (text) => text.replace(/\s/g, ''),
    whileMatching(new RegExp(`^${hasMinus ? '-?' : ''}\\d*([.,]\\d{0,${decimals}})?$`)),
  );
}

/** Refuses what makes the text too long, for names that go into a fixed number of UTF-8 bytes. */
export function byteLimit(limit: number): InputFilter {
  return (before, after) => (byteCount(after.text) > limit ? before : after);
}

export interface TextLimits {
  characters?: number;
  bytes?: number;
  /** The characters that are let through, as between the brackets of a regular expression. */
  allowed?: string;
}

/** Drops other characters; when the rest is too long, cuts what was put in and keeps the text around it. */
export function limitText({ characters = Infinity, bytes = Infinity, allowed }: TextLimits): InputFilter {
  const foreign = allowed === undefined ? undefined : new RegExp(`[^${allowed}]`, 'g');
  const clean = (text: string) => (foreign ? text.replace(foreign, '') : text);
  const fits = (text: string) => text.length <= characters && byteCount(text) <= bytes;

  return (before, after) => {
    const text = clean(after.text);
    if (text === after.text && fits(text)) return after;
    const caret = clean(after.text.slice(0, after.end)).length;
    if (fits(text)) return withCaret(text, caret);

    const head = clean(before.text.slice(0, before.start));
    const tail = clean(before.text.slice(before.end));
    const around = head + tail;
    const isInsertion = text.length >= around.length && text.startsWith(head) && text.endsWith(tail);
    if (isInsertion && fits(around)) {
      const inserted = text.slice(head.length, text.length - tail.length);
      const rest = cut(inserted, characters - around.length, bytes - byteCount(around));
      return withCaret(head + rest + tail, head.length + rest.length);
    }
    const short = cut(text, characters, bytes);
    return withCaret(short, Math.min(caret, short.length));
  };
}

/** Never cuts a character in two. */
function cut(text: string, characters: number, bytes: number): string {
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

/** A code copied by hand from a label, where letters are taken for digits. */
export const labelCode: InputFilter = (before, after) => {
  const all = withDigits(after.text);
  const text = all.replace(/[^0-9A-Z]/g, '');
  return { ...(text.length < all.length ? before : after), text };
};

/** A serial number as "XXXX-XXXX-XXXX"; the strict form knows no I, O, U or V, and takes an IMEI too. */
export function serialNumber(isStrict: boolean): InputFilter {
  return (_before, after) => {
    const code = withDigits(after.text).replace(isStrict ? /[^0-9A-HJ-NP-TW-Z]/g : /[^0-9A-Z]/g, '');
    const text =
      isStrict && /^\d{13,}$/.test(code) ? code.slice(0, 15) : code.slice(0, 12).replace(/.{4}(?=.)/g, '$&-');
    return withCaret(text, text.length);
  };
}
