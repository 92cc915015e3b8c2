/*
 * Each service has its own address, event stream and phone id. Pushes of `firebase` go to the
 * listeners added by `onMessage`, while those of `oneSignal` go straight to `show`. A click on a
 * notification hands its push to the listener set by `onTap`.
 */
import { observable, runInAction } from 'mobx';
import type { PhonePushes, PushMessage, PushService } from './pushes';

/**
 * Simulates both push services in a browser while the page is open: an event stream delivers the pushes, and the
 * browser's own notifications show them.
 */
export function standInPushes(server: string): PhonePushes {
  const listeners: ((push: PushMessage) => void)[] = [];
  // There is one tap listener, and a later `onTap` replaces it; message listeners add up instead.
  let tapListener: (push: PushMessage) => void = () => {};

  async function show(push: PushMessage): Promise<void> {
    // Without permission the push is dropped silently.
    if (Notification.permission !== 'granted') return;
    const notification = new Notification(push.title ?? '', { body: push.body ?? '', tag: push.tag ?? '' });
    notification.onclick = () => {
      notification.close();
      window.focus();
      tapListener(push);
    };
  }

  return {
    firebase: simulatedService(`${server}/firebase`, (push) => {
      for (const listener of listeners) listener(push);
    }),
    // OneSignal shows its pushes by itself.
    oneSignal: simulatedService(`${server}/onesignal`, (push) => void show(push)),
    system: 'android',
    isAllowed: async () => Notification.permission === 'granted',
    requestPermission: async () => (await Notification.requestPermission()) === 'granted',
    onMessage: (listener) => void listeners.push(listener),
    onTap: (listener) => {
      tapListener = listener;
    },
    show,
    shown: async () => [],
    async clearScreen() {},
  };
}

function simulatedService(address: string, listener: (push: PushMessage) => void): PushService {
  // Each window is a phone of its own, also after a reload.
  const key = `pushes ${address}`;
  // Stays undefined until the stream's 'id' event, and is observable so that readers of `id`
  // notice its arrival.
  const phoneId = observable.box<string | undefined>();
  let stream: EventSource | undefined;
  let pushCount = 0;

  return {
    get id() {
      return phoneId.get();
    },
    async open() {
      const storedId = sessionStorage.getItem(key);
      // Opening again replaces the stream; with two of them, each push would be delivered twice.
      stream?.close();
      // After a reload, the stored id is sent along so that the window can remain the same phone.
      stream = new EventSource(storedId ? `${address}?id=${storedId}` : address);
      stream.addEventListener('id', ({ data }: MessageEvent<string>) => {
        const { id } = JSON.parse(data) as { id: string };
        sessionStorage.setItem(key, id);
        runInAction(() => phoneId.set(id));
      });
      stream.addEventListener('push', ({ data }: MessageEvent<string>) => {
        // The order matters: a push's own `data` replaces the empty default, but its `tag` is
        // always overwritten. With id "a" at time 1000, the first push gets "a 1000 1" and a
        // second in the same millisecond "a 1000 2". With equal tags, one notification would
        // replace the other.
        listener({
          data: {},
          ...(JSON.parse(data) as Partial<PushMessage>),
          tag: `${phoneId.get()} ${Date.now()} ${++pushCount}`,
        });
      });
      // Comes at once, before the id or even the connection is there.
      return true;
    },
    async close() {
      stream?.close();
      stream = undefined;
      // Taken before both places are cleared. The stored id serves when the stream hasn't
      // delivered one since a reload.
      const id = phoneId.get() ?? sessionStorage.getItem(key);
      runInAction(() => phoneId.set(undefined));
      sessionStorage.removeItem(key);
      if (id) await fetch(`${address}/${id}`, { method: 'DELETE' });
    },
  };
}
