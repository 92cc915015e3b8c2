import { beforeEach, expect, test } from 'vitest';
import { memoryPlatform } from '../../platform/memoryPlatform';
import {
  ConnectionFailure,
  DoubtFailure,
  FormatFailure,
  GatewayFailure,
  RightsFailure,
  ServerFailure,
  SessionFailure,
  StateFailure,
} from '../api/errors';
import type { Json } from '../json/json';
import { loadTexts, setTexts } from '../texts/translate';
import { commandFailureText, isSuccess, resultNotice } from './commandResults';

beforeEach(() => setTexts('ru', { 'error.5011': 'Объект не найден' }));

const takenSettings = 0x40002;

test.each<[number, Json, string | undefined]>([
  [20, { code: 0 }, undefined],
  [20, { code: 0x20005 }, 'Уже выполнено'],
  [0, { code: 0x20005 }, undefined],
  [0, { code: takenSettings }, undefined],
  [20, { code: takenSettings }, 'Команда отклонена, код: 0x40002'],
  [20, { code: takenSettings, payload: ' Нет воды ' }, 'Нет воды, код: 0x40002'],
  [20, { code: 7, payload: { reason: ' ', detail: 'Перегрев' } }, 'Перегрев, код: 0x7'],
  [20, { code: 0x2000a }, 'Для обновления подключите аккумулятор к системе'],
  [20, { message: 'Сбой' }, 'Сбой, код: не указан'],
  [20, null, 'Команда отклонена, код: не указан'],
])('command %i with the result %j tells %s', (command, result, title) => {
  expect(resultNotice(command, 'c1', result)?.title).toBe(title);
});

test('a failure names the command and its code', () => {
  expect(isSuccess(0, { code: 0x20006 })).toBe(false);
  expect(resultNotice(0, 'c1', { code: 0x20006 })).toEqual({
    title: 'Система не на связи',
    details: 'command_id: c1, code: 0x20006',
    tone: 'error',
  });
});

test.each<[unknown, string]>([
  ['   ', 'Команда не отправлена: причина не указана'],
  [' так ', ' так '],
  [new StateFailure('Object control is unavailable'), 'Object control is unavailable'],
  [new FormatFailure('The answer is no JSON'), 'Invalid server response.'],
  [new GatewayFailure({ message: 'responce.statusCode: 502' }), 'Unable to connect to the server. Try again.'],
  [new ConnectionFailure(new Error('Failed to fetch')), 'Unable to connect to the server. Try again.'],
  [new DoubtFailure('No complete response'), 'failure.doubt'],
  [new ServerFailure({ payload: { reason: ' занято ' }, message: 'x' }), 'занято'],
  [new ServerFailure({ detail: 'b', message: 'a', error: 5011 }), 'a'],
  [new ServerFailure({ error: 5011 }), 'Объект не найден'],
  [new RightsFailure({ error: 9 }), 'Нет прав на выполнение команды'],
  [new SessionFailure({}), 'Требуется повторный вход'],
  [new ServerFailure({ password: 'secret' }), 'Сервер отклонил команду: {"password":"•••"}'],
])('%s reads as %s', (failure, text) => {
  expect(commandFailureText(failure)).toBe(text);
});

test('no text is Russian if the user has chosen English', async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  const codes = Array.from({ length: 12 }, (_, at) => 0x20000 + at);
  const results: Json[] = [...codes, 0x30001, 7].map((code) => ({ code }));
  const told = [...results, null].map((result) => resultNotice(20, 'c1', result)?.title);
  const failures = ['', new SessionFailure({}), new RightsFailure({ error: 9 }), new ServerFailure({ odd: true })];
  expect([...told, ...failures.map(commandFailureText)].join()).not.toMatch(/[а-яё]/i);
});
