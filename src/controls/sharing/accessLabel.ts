import { translate } from '../../core/texts/translate';

const labels = ['AccessNone', 'AccessRead', 'AccessUse', 'AccessFull'];

export const accessLabel = (level: number): string => translate(labels[level] ?? 'AccessNone');
