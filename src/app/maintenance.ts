import { isJsonMap, type JsonMap } from '../core/json/json';
import { buildSettings } from '../platform/buildSettings';
import type { Http } from '../platform/http';

const patience = 3000;

/** What the maker announces before everything else; undefined, as a rule. Never fails. */
export async function readAnnouncement(http: Http): Promise<JsonMap | undefined> {
  try {
    const url = `${buildSettings.files}/download/!maintenance.json`;
    const { status, body } = await http({ url, method: 'GET', signal: AbortSignal.timeout(patience) });
    const content: unknown = status === 200 ? await new Response(body).json() : undefined;
    return isJsonMap(content) ? content : undefined;
  } catch {
    // No notice is the usual case, and no reason to keep anyone waiting.
    return undefined;
  }
}
