import { observable, runInAction } from 'mobx';
import type { PhonePushes, PushMessage, PushService } from './pushes';

/**
 * Simulates both push services in a browser while the page is open: an event stream delivers the pushes, and the
 * browser's own notifications show them.
 */
export function standInPushes(server: string): PhonePushes {
  const takers: ((push: PushMessage) => void)[] = [];
  let tapped: (push: PushMessage) => void = () => {};

  async function show(push: PushMessage): Promise<void> {
    if (Notification.permission !== 'granted') return;
    const notification = new Notification(push.title ?? '', { body: push.body ?? '', tag: push.tag ?? '' });
    notification.onclick = () => {
      notification.close();
      window.focus();
      tapped(push);
    };
  }

  return {
    firebase: service(`${server}/firebase`, (push) => {
      for (const take of takers) take(push);
    }),
    // OneSignal shows its pushes by itself.
    oneSignal: service(`${server}/onesignal`, (push) => void show(push)),
    system: 'android',
    isAllowed: async () => Notification.permission === 'granted',
    ask: async () => (await Notification.requestPermission()) === 'granted',
    onMessage: (take) => void takers.push(take),
    onTap: (take) => {
      tapped = take;
    },
    show,
    shown: async () => [],
    async clearScreen() {},
  };
}

function service(address: string, take: (push: PushMessage) => void): PushService {
  // Each window is a phone of its own, also after a reload.
  const key = `pushes ${address}`;
  const name = observable.box<string | undefined>();
  let stream: EventSource | undefined;
  let count = 0;

  return {
    get id() {
      return name.get();
    },
    async open() {
      const known = sessionStorage.getItem(key);
      stream?.close();
      stream = new EventSource(known ? `${address}?id=${known}` : address);
      stream.addEventListener('id', ({ data }: MessageEvent<string>) => {
        const { id } = JSON.parse(data) as { id: string };
        sessionStorage.setItem(key, id);
        runInAction(() => name.set(id));
      });
      stream.addEventListener('push', ({ data }: MessageEvent<string>) => {
        take({
          data: {},
          ...(JSON.parse(data) as Partial<PushMessage>),
          tag: `${name.get()} ${Date.now()} ${++count}`,
        });
      });
      return true;
    },
    async close() {
      stream?.close();
      stream = undefined;
      const id = name.get() ?? sessionStorage.getItem(key);
      runInAction(() => name.set(undefined));
      sessionStorage.removeItem(key);
      if (id) await fetch(`${address}/${id}`, { method: 'DELETE' });
    },
  };
}
