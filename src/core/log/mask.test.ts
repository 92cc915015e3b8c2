import { expect, test } from 'vitest';
import { maskSecrets } from './mask';

test('hides tokens, passwords and PINs in values', () => {
  const answer = {
    token: 'abc',
    tokens: ['abc'],
    camera_pass_7: 'abc',
    pin_code: 1234,
    bypass: 'on',
    fields_exceptions: { password: [{ code: '500' }] },
    key: 'abc',
  };
  const usual = {
    token: '•••',
    tokens: ['•••'],
    camera_pass_7: '•••',
    pin_code: '•••',
    bypass: 'on',
    fields_exceptions: { password: [{ code: '500' }] },
  };
  expect(maskSecrets(answer)).toEqual({ ...usual, key: 'abc' });
  expect(maskSecrets(answer, 'answer')).toEqual({ ...usual, key: '•••' });
  expect(JSON.stringify(maskSecrets({ any: { code: 1234, list: ['abc'] } }, 'body'))).not.toMatch(/1234|abc/);
});

test.each([
  ['a?user_token=abc&x=1', 'a?user_token=•••&x=1'],
  [
    'a?reset_password=abc b?account_activation=abc c#/login?verification=abc',
    'a?reset_password=••• b?account_activation=••• c#/login?verification=•••',
  ],
  ['{token: abc, x: 1}', '{token: •••, x: 1}'],
  ['Authorization: Bearer abc, x: 1', 'Authorization: •••, x: 1'],
  [String.raw`{"password":"a\"bc","x":"1"}`, '{"password":"•••","x":"1"}'],
  [String.raw`{"value":"{\"cfg_psw\":\"abc\",\"x\":1}"}`, String.raw`{"value":"{\"cfg_psw\":\"•••\",\"x\":1}"}`],
  ['half an answer: {"token":"abc', 'half an answer: {"token":"•••'],
])('hides them in the text %s', (text, masked) => {
  expect(maskSecrets(text)).toBe(masked);
});

test('a long text that names many secrets and holds none is read quickly', () => {
  const start = performance.now();
  for (const part of ['token', 'token ', 'token\\', 'token: ', 'token"', 'token:"'])
    maskSecrets(part.repeat(100_000 / part.length));
  expect(performance.now() - start).toBeLessThan(1000);
});
