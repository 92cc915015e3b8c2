import { expect, it } from 'vitest';
import { codeColour } from '../../core/model/old/stateColours';
import { brandOf } from '../../ui/theme/brands';
import { luminance } from '../../ui/theme/colours';
import { tokens } from '../../ui/theme/tokens';
import { textColour } from './textColour';

it('an alarm can be read on dark cards', () => {
  const alarm = 1;
  const card = tokens({ isDark: true, brand: brandOf(), cabinet: 'old', phoneScale: 1, textScale: 1 })['--card']!;
  const text = textColour(codeColour(alarm, true), true);
  expect((luminance(text) + 0.05) / (luminance(card) + 0.05)).toBeGreaterThan(4.5);
});
