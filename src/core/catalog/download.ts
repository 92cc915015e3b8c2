/*
 * Downloads catalog data and rejects what breaks its format, size or checksum. A pointer address
 * leads either to the builds on offer or to the published history, and a build from there goes to
 * downloadBuild with the same pointer address, because document addresses are relative to it.
 * Every request goes through fetchBytes, which limits the bytes and the waiting time, and its
 * result is decoded strictly before parsing. The functions share no state, so calls can overlap.
 */
import { type Http, isSecureAddress } from '../../platform/http';
import { parseUrl } from '../../platform/parseUrl';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { withTimeout } from '../turns';
import type { Catalog } from './catalog';
import { CatalogFormatError, textForm } from './members';
import { parseCatalog } from './parseCatalog';
import { type CatalogBuild, channelOf, type PublishedBuild, revisionLabel, suitsApp } from './pointer';

/**
 * In bytes: 64 KiB, 2 MiB and 8 MiB. A response of exactly the limit still passes.
 */
const sizeLimits = { pointer: 65_536, history: 2_097_152, document: 8_388_608 };
const stepTimeout = 10_000;

/** Fetches the list of builds that a channel offers, the preferred one first. */
export async function readPointer(http: Http, pointer: string): Promise<CatalogBuild[]> {
  const value = parseJson(await fetchBytes(http, pointer, sizeLimits.pointer));
  if (!isJsonMap(value) || value.format !== 1) throw new CatalogFormatError('Not a catalog pointer of format 1');
  // The pointer object is itself the preferred build, so its own fields are parsed as one. A
  // single malformed fallback rejects the whole pointer.
  const current = parseBuild(value);
  const fallbacks = value.fallbacks ?? [];
  if (!Array.isArray(fallbacks)) throw new CatalogFormatError('Catalog pointer fallbacks is not a list');
  return [current, ...fallbacks.map(parseBuild)];
}

/**
 * Checks the types of the fields, not their meaning: addressOf judges the address later, and
 * checkBytes the size and hash.
 */
function parseBuild(value: Json): CatalogBuild {
  if (!isJsonMap(value)) throw new CatalogFormatError('Catalog build is not an object');
  const { contentHash, catalog, sha256, size, minAppVersion } = value;
  const isWhole = typeof size === 'number' && Number.isInteger(size);
  if (typeof contentHash !== 'string' || typeof catalog !== 'string' || typeof sha256 !== 'string' || !isWhole)
    throw new CatalogFormatError('Catalog build without contentHash, catalog, sha256 or size');
  // Both null and a missing member mean that there is no minimum, and both become undefined in the
  // result.
  if (minAppVersion != null && !isVersion(minAppVersion))
    throw new CatalogFormatError(`Invalid minimal app version: ${textForm(minAppVersion)}`);
  return { contentHash, catalog, sha256, size, minAppVersion: minAppVersion ?? undefined };
}

const isVersion = (value: Json): value is string => typeof value === 'string' && /^\d+(\.\d+){0,2}$/.test(value);

export async function readHistory(http: Http, pointer: string): Promise<PublishedBuild[]> {
  // Replaces the last part of the pointer's path: /stable/pointer.json leads to
  // /stable/history.json.
  const address = new URL('history.json', pointer).href;
  const value = parseJson(await fetchBytes(http, address, sizeLimits.history));
  if (!isJsonMap(value) || value.format !== 1 || !Array.isArray(value.builds))
    throw new CatalogFormatError('Invalid schema history');
  const builds = new Map<string, PublishedBuild>();
  for (const source of value.builds) {
    const build = parseBuild(source);
    // The first entry with a hash wins, and the map keeps the order of the file. A repeated entry
    // must still be well-formed, as it has already been parsed.
    if (builds.has(build.contentHash)) continue;
    // Called for its exception: one entry outside the pointer's folder rejects the whole history.
    addressOf(build, pointer);
    const revision = isJsonMap(source) && isJsonMap(source.revision) ? source.revision : {};
    // Text that is no date gives an invalid Date, whose time is NaN. The build then stays in the
    // list without builtAt.
    const builtAt = new Date(textForm(revision.builtAt));
    builds.set(build.contentHash, {
      ...build,
      pointer,
      label: revisionLabel(channelOf(pointer), textOf(revision.ref), textOf(revision.commit)),
      builtAt: Number.isNaN(builtAt.getTime()) ? undefined : builtAt,
    });
  }
  return [...builds.values()];
}

const textOf = (value: JsonMap[string] | undefined) => (typeof value === 'string' ? value : '');

/** Downloads a build's document. Rejects if it doesn't match the pointer or this app doesn't support it. */
export async function downloadBuild(
  http: Http,
  pointer: string,
  build: CatalogBuild,
  appVersion: string | undefined,
): Promise<{ text: string; catalog: Catalog }> {
  const bytes = await fetchBytes(http, addressOf(build, pointer), sizeLimits.document);
  // Must come before decoding, so that parseCatalog sees only bytes that the pointer describes.
  await checkBytes(build, bytes);
  const text = decode(bytes);
  const catalog = parseCatalog(text);
  const { contentHash } = catalog.revision;
  if (contentHash !== build.contentHash)
    throw new CatalogFormatError(`Catalog ${contentHash ?? null}, pointer says ${build.contentHash}`);
  // The document's own minimum decides here. The pointer's value appears just in the message.
  if (!suitsApp(catalog.minAppVersion, appVersion))
    throw new CatalogFormatError(
      `Catalog needs app ${catalog.minAppVersion}, pointer says ${build.minAppVersion ?? null}`,
    );
  return { text, catalog };
}

/** The URL of the document, which must be in the folder of its pointer. */
function addressOf(build: CatalogBuild, pointer: string): string {
  // Ends with a slash, as in /stable/, so that the prefix test does not accept a sibling such as
  // /stable-old/.
  const folder = new URL('.', pointer);
  const target = parseUrl(build.catalog, pointer);
  if (target?.origin !== folder.origin || !target.pathname.startsWith(folder.pathname))
    throw new CatalogFormatError(`Catalog ${build.catalog} outside of ${folder.href}`);
  return target.href;
}

async function checkBytes(build: CatalogBuild, bytes: Uint8Array<ArrayBuffer>): Promise<void> {
  if (bytes.length !== build.size)
    throw new CatalogFormatError(`Catalog size ${bytes.length}, pointer says ${build.size}`);
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  // Two lower-case digits per byte, so 10 becomes "0a". The comparison is case-sensitive, so the
  // pointer must use lower case too.
  const sha256 = Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
  if (sha256 !== build.sha256) throw new CatalogFormatError(`Catalog sha256 ${sha256}, pointer says ${build.sha256}`);
}

function decode(bytes: Uint8Array<ArrayBuffer>): string {
  try {
    // Without fatal, malformed bytes would silently become replacement characters.
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch (cause) {
    throw new CatalogFormatError('Catalog is not written in UTF-8', { cause });
  }
}

const parseJson = (bytes: Uint8Array<ArrayBuffer>) => JSON.parse(decode(bytes)) as Json;

async function fetchBytes(http: Http, url: string, maxBytes: number): Promise<Uint8Array<ArrayBuffer>> {
  if (!isSecureAddress(url)) throw new CatalogFormatError('Catalog URL must use HTTPS');
  const controller = new AbortController();
  try {
    const { status, headers, body } = await withStepTimeout(() =>
      http({ url, method: 'GET', signal: controller.signal, redirect: 'error' }),
    );
    if (status !== 200) throw new Error(`Catalog HTTP ${status}`);
    // A missing or unreadable header gives 0 or NaN, neither of which exceeds the limit. The count
    // of received bytes below then decides.
    if (Number(headers.get('content-length')) > maxBytes) throw new CatalogFormatError('Catalog too large');
    const pieces: Uint8Array[] = [];
    let size = 0;
    const reader = body.getReader();
    const next = () => withStepTimeout(() => reader.read());
    for (let read = await next(); !read.done; read = await next()) {
      size += read.value.length;
      // Checked before the piece is kept, so the stored pieces never exceed the limit.
      if (size > maxBytes) throw new CatalogFormatError('Catalog too large');
      pieces.push(read.value);
    }
    return new Uint8Array(await new Blob(pieces as BlobPart[]).arrayBuffer());
  } catch (error) {
    // Signals the request to stop after any failure, including a timeout or an oversized body,
    // which would otherwise leave the transfer running.
    controller.abort();
    throw error;
  }
}

/** Limits the time of each step, not that of the whole download. */
const withStepTimeout = <T>(step: () => Promise<T>) =>
  withTimeout(step, stepTimeout, () => new Error('Catalog server does not answer'));
