import { expect, test } from 'vitest';
import { accountPath, adminAddressFor, newCabinetAddress, newCabinetList, oldCabinetAddress } from './servers';

const my = 'http://my.home.localhost:4180';
const dev = 'http://dev.lk.home.localhost:4180';

test.each([
  ['https://dev.lk.x.y/', 'https://dev.adm.x.y'],
  ['https://lk.x.y:8443/home', 'https://adm.x.y:8443'],
  [my, 'http://adm.home.localhost:4180'],
])('the admin service of %s is at %s', (address, admin) => {
  expect(adminAddressFor(address)).toBe(admin);
});

test.each([
  ['http://my.x.y', 'Для входа Admin выберите облачный сервер HTTPS'],
  ['http://my.other.localhost', 'Для входа Admin выберите облачный сервер HTTPS'],
  ['https://ann:secret@my.x.y', 'Для входа Admin выберите облачный сервер HTTPS'],
  ['no address', 'Для входа Admin выберите облачный сервер HTTPS'],
  ['https://x.y', 'Не удалось определить адрес админки выбранного сервера'],
])('%s has no admin service', (address, why) => {
  expect(() => adminAddressFor(address)).toThrow(why);
});

test.each([
  ['v4', 'objects/list', 'GET', '/api/v4/objects/list'],
  ['v4', '/api/v3/objects/list', 'GET', '/api/v4/objects/list'],
  ['v4', 'users', 'delete', '/api/v3/users'],
  ['v4', 'access/technicians', 'GET', '/api/v4/access/tech'],
  ['v4', 'objects/attention', 'GET', '/api/v3/objects/attention'],
  ['v4', 'objects/attention/5', 'GET', '/api/v4/objects/attention/5'],
  ['v4', 'api/v4/objects/query', 'POST', '/api/v4/objects/query'],
  ['v3', 'access/technicians', 'GET', '/api/v3/access/technicians'],
] as const)('a %s server gets %s (%s) as %s', (version, path, method, sent) => {
  expect(accountPath(version, path, method)).toBe(sent);
});

test('the settings choose among known addresses, or keep the secure one that is in force', () => {
  const old = 'http://api.home.localhost:4180';
  expect(newCabinetList({ cloudServerUrl: dev })).toEqual([dev, my, 'http://test.lk.home.localhost:4180']);
  expect(newCabinetAddress({ serverUrl: 'https://x.y', cloudServerUrl: dev })).toBe(dev);
  expect(newCabinetAddress({ serverUrl: dev })).toBe(dev);
  expect(newCabinetAddress({})).toBe(my);
  expect(newCabinetAddress({ cabinet: 'new', serverUrl: 'https://x.y' })).toBe('https://x.y');
  for (const serverUrl of [old, 'http://localhost:47833', 'http://x.y'])
    expect(newCabinetAddress({ cabinet: 'new', serverUrl })).toBe(my);
  expect(oldCabinetAddress({ serverUrl: my })).toBe(old);
});
