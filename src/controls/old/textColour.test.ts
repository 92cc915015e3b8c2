import { expect, it } from 'vitest';
import { codeColour } from '../../core/model/old/stateColours';
import { brandOf } from '../../ui/theme/brands';
import { luminance } from '../../ui/theme/colours';
import { tokens } from '../../ui/theme/tokens';
import { textColour } from './textColour';

const alarm = 1;

it.each([
  ['an alarm', codeColour(alarm, true)],
  ['a state that the user has made red', '#f44336'],
])('%s can be read on dark cards', (_, colour) => {
  const card = tokens({ isDark: true, brand: brandOf(), cabinet: 'old', phoneScale: 1, textScale: 1 })['--card']!;
  expect((luminance(textColour(colour, true)) + 0.05) / (luminance(card) + 0.05)).toBeGreaterThan(4.5);
});
