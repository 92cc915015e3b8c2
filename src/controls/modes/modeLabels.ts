import { catalogText } from '../../core/texts/catalogTexts';

interface ShortForms {
  icon?: string;
  /** Ends of text keys, from long to short. */
  texts: string[];
}

const form = (icon: string | undefined, ...texts: string[]): ShortForms => ({ icon, texts });

/** What stands for the modes of a control where their names find no room. */
const shortForms: Readonly<Record<string, readonly ShortForms[]>> = {
  'working-mode': [
    form('qelvo-icon-power-off', 'short.off'),
    form(undefined, 'short.economy', 'letter.economy'),
    form(undefined, 'short.standard', 'letter.standard'),
    form(undefined, 'short.comfort', 'letter.comfort'),
    form('qelvo-icon-sun', 'short.summer'),
    form(undefined, 'short.onRequest', 'short.onRequestTiny'),
    form('qci-program-schedule', 'short.schedule', 'short.scheduleTiny'),
    form('qci-manual-control'),
  ],
};

export interface ModeLabel {
  icon?: string;
  /** What may stand in the tile, from long to short; the last one whether it fits or not. */
  labels: string[];
}

export function modeLabel(control: string | undefined, value: unknown, label: string): ModeLabel {
  const table = control && Object.hasOwn(shortForms, control) ? shortForms[control] : undefined;
  const { icon, texts = [] } = table?.[Number(value)] ?? {};
  const known = texts
    .map((end) => `controllers.widgets.circuit.modes.${end}`)
    .map((key) => [key, catalogText(key)])
    .filter(([key, text]) => text && text !== key)
    .map(([, text]) => text!);
  const short = abbreviate(label);
  const shorter = texts.length === 0 && short ? [short] : [];
  return { icon, labels: [label, ...known, ...shorter, icon ? '' : (short ?? label)] };
}

/** The telling part of a label; undefined if there is none. */
function abbreviate(label: string): string | undefined {
  const text = label.trim();
  if (!text) return '·';
  if (text.length <= 5) return text;
  const words = text.split(/\s+/);
  if (words.length === 1) return `${text.slice(0, 4)}.`;
  const longest = words.reduce((best, word) => (word.length > best.length ? word : best));
  return longest.length <= 6 ? longest : undefined;
}
