import { catalogText } from '../../core/texts/catalogTexts';

interface ShortForms {
  icon?: string;
  /** The ends of text keys, from long to short texts. */
  texts: string[];
}

const shortForms = (icon: string | undefined, ...texts: string[]): ShortForms => ({ icon, texts });

/** Icons and short names of the working modes, for tiles without room for the full names. */
const workingModes: readonly ShortForms[] = [
  shortForms('qelvo-icon-power-off', 'short.off'),
  shortForms(undefined, 'short.economy', 'letter.economy'),
  shortForms(undefined, 'short.standard', 'letter.standard'),
  shortForms(undefined, 'short.comfort', 'letter.comfort'),
  shortForms('qelvo-icon-sun', 'short.summer'),
  shortForms(undefined, 'short.onRequest', 'short.onRequestTiny'),
  shortForms('qci-program-schedule', 'short.schedule', 'short.scheduleTiny'),
  shortForms('qci-manual-control'),
];

export interface ModeLabel {
  icon?: string;
  /** From long to short; the last one is used even if it doesn't fit. */
  labels: string[];
}

export function modeLabel(control: string | undefined, value: number, label: string): ModeLabel {
  const forms = control === 'working-mode' ? workingModes[value] : undefined;
  const { icon, texts = [] } = forms ?? {};
  const shortTexts = texts.flatMap((end) => {
    const key = `controllers.widgets.circuit.modes.${end}`;
    const text = catalogText(key);
    return text && text !== key ? text : [];
  });
  const abbreviation = abbreviate(label);
  const abbreviations = texts.length === 0 && abbreviation ? [abbreviation] : [];
  return { icon, labels: [label, ...shortTexts, ...abbreviations, icon ? '' : (abbreviation ?? label)] };
}

/** A short form of a label; undefined if there is none. */
function abbreviate(label: string): string | undefined {
  const text = label.trim();
  if (!text) return '·';
  if (text.length <= 5) return text;
  const words = text.split(/\s+/);
  if (words.length === 1) return `${text.slice(0, 4)}.`;
  const longest = words.reduce((best, word) => (word.length > best.length ? word : best));
  return longest.length <= 6 ? longest : undefined;
}
