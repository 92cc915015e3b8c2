import type { JsonMap } from '../src/core/json/json';
import page from './camera.html?raw';
import { gatePhotos } from './media';

interface Camera {
  uid: string;
  camera_name: string;
  camera_pass: string;
  type: string;
  online: 0 | 1;
}

const listedCameras: readonly Camera[] = [
  { uid: 'QV-GATE-01', camera_name: 'Gate', camera_pass: 'gate-4711', type: 'zaridi', online: 1 },
  { uid: 'QV-YARD-02', camera_name: 'Yard', camera_pass: 'yard-4712', type: 'zaridi', online: 0 },
];
/** A camera that is in no list yet; the user adds it by hand. */
const unlistedCamera: Camera = {
  uid: 'QV-PORCH-03',
  camera_name: 'Porch',
  camera_pass: 'porch-4713',
  type: 'zaridi',
  online: 1,
};

const namesOf = (body: JsonMap) => Object.keys(body).toSorted().join();

/**
 * A phone's native code for one maker's cameras. POST "/zaridiLogin", "/zaridiRefreshNew" and "/vovidud" take its
 * parameters; the last one returns {window}, an address that shows a camera's moving picture for a minute.
 */
export class Cameras {
  private readonly signedInLogins = new Set<string>();
  private readonly windowKeys = new Set<string>();

  /** Returns a string if something is wrong with the request. */
  async handle(request: Request): Promise<Response | string> {
    const { origin, pathname } = new URL(request.url);
    if (request.method === 'GET') return this.serveWindow(pathname);
    const body = (await request.json()) as JsonMap;
    switch (pathname) {
      case '/zaridiLogin':
        if (namesOf(body) !== 'login,selflogin,tocken,topic') return 'The sign-in brings other things';
        this.signedInLogins.add(String(body.login));
        return Response.json(null);
      case '/zaridiRefreshNew':
        if (namesOf(body) !== 'login') return 'Only a login belongs here';
        return this.signedInLogins.has(String(body.login)) ? Response.json(listedCameras) : refusal('Not signed in');
      case '/vovidud': {
        if (namesOf(body) !== 'pass,uid') return 'A camera has a uid and a pass';
        const camera = [...listedCameras, unlistedCamera].find(({ uid }) => uid === body.uid);
        if (camera?.camera_pass !== body.pass) return refusal('No such camera, or another password');
        if (!camera?.online) return refusal('The camera is offline');
        const key = crypto.randomUUID();
        this.windowKeys.add(key);
        setTimeout(() => this.windowKeys.delete(key), 60_000);
        return Response.json({ window: `${origin}/${key}` });
      }
      default:
        return 'No such method';
    }
  }

  private serveWindow(path: string): Response | string {
    if (path === '/picture.jpg') return new Response(gatePhotos[0], { headers: { 'content-type': 'image/jpeg' } });
    if (!this.windowKeys.has(path.slice(1))) return 'No such window';
    return new Response(page, { headers: { 'content-type': 'text/html; charset=utf-8' } });
  }
}

const refusal = (message: string) => Response.json({ message }, { status: 403 });
