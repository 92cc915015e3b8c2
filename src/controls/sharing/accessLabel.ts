import { translate } from '../../core/texts/translate';

const labels = ['AccessNone', 'AccessRead', 'AccessUse', 'AccessFull'];

/** What someone may do with an object, by the level of the grant. */
export const accessLabel = (level: number): string => translate(labels[level] ?? 'AccessNone');
