import { expect, test } from 'vitest';
import { mailLink } from './mail';

test('a mail link keeps every character and adds no other recipient', () => {
  const link = mailLink({ to: 'a@b.test?cc=c@d.test', subject: 'S & N', text: 'Ж\r\n1+1' });
  expect(link).toBe('mailto:a@b.test%3Fcc%3Dc@d.test?subject=S%20%26%20N&body=%D0%96%0D%0A1%2B1');
  expect(mailLink({ to: 'a@b.test' })).toBe('mailto:a@b.test');
});
