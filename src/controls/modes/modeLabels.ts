import { catalogText } from '../../core/texts/catalogTexts';

interface ShortForms {
  icon?: string;
  /** The ends of text keys, from long to short texts. */
  texts: readonly string[];
}

/** Icons and short names of the working modes, for tiles without room for the full names. */
const workingModes: readonly ShortForms[] = [
  { icon: 'qelvo-icon-power-off', texts: ['short.off'] },
  { texts: ['short.economy', 'letter.economy'] },
  { texts: ['short.standard', 'letter.standard'] },
  { texts: ['short.comfort', 'letter.comfort'] },
  { icon: 'qelvo-icon-sun', texts: ['short.summer'] },
  { texts: ['short.onRequest', 'short.onRequestTiny'] },
  { icon: 'qci-program-schedule', texts: ['short.schedule', 'short.scheduleTiny'] },
  { icon: 'qci-manual-control', texts: [] },
];

export interface ModeLabel {
  icon?: string;
  /** From long to short; the last one is used even if it doesn't fit. */
  labels: string[];
}

export function modeLabel(control: string | undefined, value: number, label: string): ModeLabel {
  const forms = control === 'working-mode' ? workingModes[value] : undefined;
  const { icon, texts } = forms ?? { texts: [] };
  const labels = [label, ...texts.flatMap(shortText)];
  if (!icon || !texts.length) labels.push(abbreviate(label));
  if (icon) labels.push('');
  return { icon, labels };
}

/** The catalog's text, if it has one. */
function shortText(end: string): string[] {
  const key = `controllers.widgets.circuit.modes.${end}`;
  const text = catalogText(key);
  return text && text !== key ? [text] : [];
}

/** A short form of a label, or the label itself if there is none. */
function abbreviate(label: string): string {
  const text = label.trim();
  if (!text) return '·';
  if (text.length <= 5) return text;
  const words = text.split(/\s+/);
  if (words.length === 1) return `${text.slice(0, 4)}.`;
  const longest = words.reduce((best, word) => (word.length > best.length ? word : best));
  return longest.length <= 6 ? longest : label;
}
