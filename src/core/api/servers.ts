import { buildSettings } from '../../platform/buildSettings';
import { isSecureAddress } from '../../platform/http';
import { parseUrl } from '../../platform/parseUrl';
import { isJsonMap, type JsonMap } from '../json/json';
import { FormatFailure, StateFailure } from './errors';

export type AccountVersion = 'v3' | 'v4';

interface ServerSettings {
  cabinet?: 'old' | 'new';
  serverUrl?: string;
  cloudServerUrl?: string;
}

const { newCabinet, admin } = buildSettings;
const oldCabinet: { production: string; develop?: string } = buildSettings.oldCabinet;

/** The new cabinet's addresses that the choice of servers offers. */
export function newCabinetList({ cloudServerUrl }: ServerSettings): string[] {
  const { production, develop, test } = newCabinet;
  return [...new Set([cloudServerUrl || production, production, develop, test])];
}

/** The old cabinet's addresses that the choice of servers offers. */
export function oldCabinetList(): string[] {
  const { production, develop } = oldCabinet;
  return develop ? [production, develop] : [production];
}

/** The new cabinet's address that the settings ask for. An account may have moved to a server that no list names. */
export function newCabinetAddress(settings: ServerSettings): string {
  const { cabinet, serverUrl = '', cloudServerUrl } = settings;
  const isInForce = cabinet === 'new' && isSecureAddress(serverUrl) && !oldCabinetList().includes(serverUrl);
  if (isInForce || newCabinetList(settings).includes(serverUrl)) return serverUrl;
  return cloudServerUrl || newCabinet.production;
}

/** The old cabinet's address that the settings ask for. */
export function oldCabinetAddress({ serverUrl = '' }: ServerSettings): string {
  return oldCabinetList().includes(serverUrl) ? serverUrl : oldCabinet.production;
}

/** The origin of the admin service that belongs to a cabinet's address. */
export function adminAddressFor(address: string): string {
  const url = parseUrl(address);
  if (!url || !isSecureAddress(address) || url.username || url.password)
    throw new FormatFailure('Для входа Admin выберите облачный сервер HTTPS');
  url.hostname = adminHostFor(url.hostname);
  return url.origin;
}

function adminHostFor(host: string): string {
  if (host === new URL(newCabinet.production).hostname) return new URL(admin.production).hostname;
  const labels = host.split('.');
  const [subdomain = '', parentDomain = ''] = labels;
  if (labels.length >= 3 && ['my', 'lk'].includes(subdomain)) return ['adm', ...labels.slice(1)].join('.');
  if (labels.length >= 4 && ['dev', 'test'].includes(subdomain) && parentDomain === 'lk')
    return [subdomain, 'adm', ...labels.slice(2)].join('.');
  throw new FormatFailure('Не удалось определить адрес админки выбранного сервера');
}

/** Which version of the account API a server speaks. */
export function versionOf(address: string): AccountVersion {
  return newCabinet.v4Hosts.includes(parseUrl(address)?.hostname ?? '') ? 'v4' : 'v3';
}

/**
 * The path of an account call on a server of this version. Callers name the route of v3, with or without "/api/v3/";
 * a path of any other API is left as it is.
 */
export function accountPath(version: AccountVersion, path: string, method: string): string {
  const route = path.replace(/^\/*(api\/v3\/)?\/*/, '');
  if (route.startsWith('api/')) return `/${route}`;
  const routesOnlyInV3 =
    /^((devices|programs)\/(\d+\/settings|hierarchy\/add|list\/sharing)([/?]|$)|objects\/search\/add|objects\/attention$)/;
  if (version === 'v3' || isAccountDeletion(method, route) || routesOnlyInV3.test(route)) return `/api/v3/${route}`;
  return `/api/v4/${route === 'access/technicians' ? 'access/tech' : route}`;
}

/** Throws for a v3 route on a v4 server. Such a server supports only one: the deletion of an account. */
export function checkAccountRoute(method: string, url: string): void {
  const { origin, hostname, pathname } = new URL(url);
  if (versionOf(origin) === 'v3' || !pathname.startsWith('/api/v3/')) return;
  if (isAccountDeletion(method, pathname.slice('/api/v3/'.length))) return;
  throw new StateFailure(`Unexpected v3 account request: ${method.toUpperCase()} ${hostname}${pathname}`);
}

function isAccountDeletion(method: string, route: string): boolean {
  return `${method.toUpperCase()} ${route.replace(/\/+$/, '')}` === 'DELETE users';
}

export function joinAddress(base: string, path: string): string {
  if (!parseUrl(base)) throw new StateFailure(`No server address: "${base}"`);
  return `${base.replace(/\/$/, '')}/${path.replace(/^\//, '')}`;
}

/** Adds a query; null values are left out, lists are joined by commas. */
export function withQuery(address: string, query: JsonMap = {}): string {
  const url = new URL(address);
  for (const [name, value] of Object.entries(query)) {
    if (value === null) continue;
    url.searchParams.append(name, isJsonMap(value) ? JSON.stringify(value) : String(value));
  }
  return url.href;
}

export function originOf(address: string): string {
  return parseUrl(address)?.origin ?? '';
}
