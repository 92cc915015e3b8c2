import { afterEach, expect, test } from 'vitest';
import texts from '../../../assets/translations/source/core.api.json';
import type { JsonMap } from '../json/json';
import type { Language } from '../texts/language';
import { setTexts } from '../texts/translate';
import { classifyAnswer, errorCodes, httpStatusFailure, TimeoutFailure } from './errors';
import { describeAnswer, failureText, refusalNotice } from './errorTexts';
import { refusalText } from './showRefusal';

function speak(language: Language) {
  setTexts(language, Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, text[language]])));
}
afterEach(() => setTexts('ru', {}));

test.each<[unknown, string, string]>([
  [classifyAnswer({ error: 3004 }), 'Неверный логин или пароль', 'Wrong login or password'],
  [classifyAnswer({ error: 99 }), 'Ошибка 99', 'Error 99'],
  [classifyAnswer({ success: false }), 'Сервер отклонил запрос.', 'Server rejected the request.'],
  [httpStatusFailure(413), 'HTTP 413', 'HTTP 413'],
  [httpStatusFailure(502, { message: ' ' }), 'Ошибка HTTP 502', 'Error HTTP 502'],
  [httpStatusFailure(401), 'Войдите снова, чтобы продолжить.', 'Sign in again to continue.'],
  [new TimeoutFailure(1), 'Сервер не ответил. Попробуйте ещё раз.', 'Server did not respond. Try again.'],
  [
    httpStatusFailure(502),
    'Не удалось связаться с сервером. Попробуйте ещё раз.',
    'Unable to connect to the server. Try again.',
  ],
  [new Error(), 'Не удалось связаться с сервером. Попробуйте ещё раз.', 'Unable to connect to the server. Try again.'],
])('%s has a text in both languages', (failure, russian, english) => {
  speak('ru');
  expect(failureText(failure)).toBe(russian);
  speak('en');
  expect(failureText(failure)).toBe(english);
});

test.each<[JsonMap, string]>([
  [{ success: false, exceptions: [{ code: 5000010001 }] }, 'SessionFailure'],
  [{ success: false, exceptions: [{ code: 5000010011 }] }, 'ConfirmationPending'],
  [{ success: true, mail: true }, 'ConfirmationPending'],
  [{ success: false, exceptions: [{ code: 5000010118 }] }, 'AccountMovedFailure'],
  [{ success: false, exceptions: [{ code: 'x' }, { code: 1.5 }, 7, {}] }, 'ServerFailure'],
])('%j makes a %s', (answer, kind) => {
  expect(classifyAnswer(answer).name).toBe(kind);
});

test('the codes of a refusal are found wherever the cloud puts them, and described', () => {
  const answer: JsonMap = {
    exceptions: [{ code: 5000010087, parameters: { email: 'bob@home.test' } }],
    fields_exceptions: { email: [{ code: '5000010034' }, 5], name: { first: 42, second: null } },
  };
  expect(errorCodes(answer)).toEqual([5000010087, 5000010034, 42]);
  speak('en');
  expect(describeAnswer(answer, 'old')).toBe(
    'The system was already added by bob@home.test (5000010087)\r\n' +
      'You may only view this equipment (5000010034)\r\n42 (42)',
  );
  expect(refusalNotice({ exceptions: [{ code: 5000010087 }] }).title).toContain('someone has already added');
  const explained = { exceptions: [{ code: 5000010115 }], message: 'The sensor is asleep' };
  expect(refusalNotice(explained)).toEqual({ title: 'The sensor is asleep', details: '' });
  expect(describeAnswer({ success: false }, 'new')).toBe('');
  const invalid: JsonMap = { error: 2001, http_status: 400, fields_exceptions: { email: { first: 5000010099 } } };
  expect(describeAnswer(invalid, 'new')).toBe('Invalid email');
});

test.each<[JsonMap, string]>([
  [{ fields_exceptions: { old_password: { wrong_password: 5000010002 } } }, 'Wrong login or password (5000010002)'],
  [{ exceptions: [{ code: 5000010115 }], message: 'Password: too short' }, 'Password: too short'],
  [{ password: 'warm-house-9' }, '{"success":false\r\n"password":"•••"}'],
])('the text for the refusal %j gives the reason, and no password', (answer, title) => {
  speak('en');
  expect(refusalText(classifyAnswer({ success: false, ...answer }))).toBe(title);
});
