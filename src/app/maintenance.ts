import { isJsonMap, type JsonMap } from '../core/json/json';
import { buildSettings } from '../platform/buildSettings';
import type { Http } from '../platform/http';

const timeout = 3000;

/** The maker's announcement of maintenance, shown before anything else; usually undefined. Never rejects. */
export async function readAnnouncement(http: Http): Promise<JsonMap | undefined> {
  try {
    const url = `${buildSettings.files}/download/!maintenance.json`;
    const { status, body } = await http({ url, method: 'GET', signal: AbortSignal.timeout(timeout) });
    const content: unknown = status === 200 ? await new Response(body).json() : undefined;
    return isJsonMap(content) && Object.keys(content).length ? content : undefined;
  } catch {
    // Usually there is no announcement, and a failed request must not keep the user waiting.
    return undefined;
  }
}
