import { isJsonMap, type JsonMap } from '../core/json/json';
import { buildSettings } from '../platform/buildSettings';
import type { Http } from '../platform/http';

const timeout = 3000;

/** The maker's announcement of maintenance, shown before anything else; usually undefined. Never rejects. */
export async function readAnnouncement(http: Http): Promise<JsonMap | undefined> {
  try {
    const url = `${buildSettings.files}/download/!maintenance.json`;
    const { status, body } = await http({ url, method: 'GET', signal: AbortSignal.timeout(timeout) });
    if (status !== 200) return undefined;
    // Fails if the file isn't written in UTF-8: the announcement would be unreadable.
    const text = new TextDecoder('utf-8', { fatal: true }).decode(await new Response(body).arrayBuffer());
    const content: unknown = JSON.parse(text);
    return isJsonMap(content) && Object.keys(content).length ? content : undefined;
  } catch {
    // Usually there is no announcement, and a failed request must not keep the user waiting.
    return undefined;
  }
}
