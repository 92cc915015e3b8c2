import { Capacitor, registerPlugin } from '@capacitor/core';
import { LocalNotifications } from '@capacitor/local-notifications';
import { type PushNotificationSchema, PushNotifications } from '@capacitor/push-notifications';
import OneSignal from '@onesignal/capacitor-plugin';
import { observable, runInAction } from 'mobx';
import { buildSettings } from './buildSettings';
import type { PhonePushes, PushMessage, PushService } from './pushes';

/** A plug-in of the app's own iOS project. */
const iphoneToken = registerPlugin<{ delete(): Promise<void> }>('PushToken');

const channelId = 'qelvo_push';
/** Android's importance for notifications that make a sound and appear on top of other apps. */
const highImportance = 4;
const system = Capacitor.getPlatform() === 'ios' ? 'ios' : 'android';

export function phonePushes(): PhonePushes {
  // Starts from the clock, since notifications of the last run, with its ids, may still be on the screen.
  let lastId = Math.floor(Date.now() / 1000) % 1_000_000_000;
  const oldCabinetPushes = oneSignalService();
  return {
    firebase: firebaseService(),
    oneSignal: oldCabinetPushes,
    system,
    isAllowed,
    // OneSignal offers the phone's settings to a user who has refused before.
    requestPermission: async () =>
      oldCabinetPushes.isOpen
        ? OneSignal.Notifications.requestPermission(true)
        : (await PushNotifications.requestPermissions()).receive === 'granted',
    // The shell doesn't show these pushes itself: `capacitor.config.json` leaves `presentationOptions` empty.
    onMessage(listener) {
      void PushNotifications.addListener('pushNotificationReceived', (push) => listener(toPushMessage(push)));
    },
    onTap(listener) {
      void PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
        listener(toPushMessage(notification)),
      );
      void LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
        listener(notification.extra as PushMessage),
      );
    },
    async show(push) {
      // Otherwise Android would ask for permission each time.
      if (!(await isAllowed())) return;
      const { title = '', body = '' } = push;
      // Otherwise Android 12 and later would first open the settings, for the permission for exact alarms.
      const isExactNotification = false;
      await LocalNotifications.schedule({
        notifications: [{ id: ++lastId, title, body, channelId, autoCancel: true, isExactNotification, extra: push }],
      });
    },
    async shown() {
      const { notifications } = await PushNotifications.getDeliveredNotifications();
      return notifications.flatMap(({ id, tag, title, body }) => {
        // Notifications that the app has shown itself have only a number.
        const pushTag = tag ?? (/^\d+$/.test(String(id)) ? undefined : id);
        return pushTag ? { tag: pushTag, title, body, data: {} } : [];
      });
    },
    clearScreen: () => PushNotifications.removeAllDeliveredNotifications(),
  };
}

const isAllowed = async () => (await PushNotifications.checkPermissions()).receive === 'granted';

/** Whether Firebase or Apple has added the field for its own use. */
const isServiceField = (name: string) =>
  /^(google\.|gcm\.|(aps|fcm_options|from|message_type|collapse_key)$)/.test(name);

function toPushMessage({ id, title, body, data }: PushNotificationSchema): PushMessage {
  const sentFields = Object.entries((data ?? {}) as PushMessage['data']).filter(([name]) => !isServiceField(name));
  return { tag: id, title, body, data: Object.fromEntries(sentFields) };
}

function firebaseService(): PushService {
  const token = observable.box<string | undefined>();
  let isPrepared = false;
  return {
    get id() {
      return token.get();
    },
    async open() {
      if (!isPrepared) {
        if (system === 'android')
          await PushNotifications.createChannel({
            id: channelId,
            name: 'QelvoControl',
            description: 'Уведомления систем и оборудования',
            importance: highImportance,
            vibration: true,
          });
        await PushNotifications.addListener('registration', ({ value }) => runInAction(() => token.set(value)));
        isPrepared = true;
      }
      await PushNotifications.register();
      return true;
    },
    async close() {
      runInAction(() => token.set(undefined));
      await PushNotifications.unregister();
      // On Android, `unregister` has deleted the token too.
      if (system === 'ios') await iphoneToken.delete();
    },
  };
}

function oneSignalService(): PushService & { readonly isOpen: boolean } {
  const appId = buildSettings.pushes?.oneSignalApp;
  const subscriptionId = observable.box<string | undefined>();
  let isPrepared = false;
  let isOpen = false;
  const prepare = async () => {
    if (!appId || isPrepared) return;
    await OneSignal.initialize(appId);
    OneSignal.User.pushSubscription.addEventListener('change', ({ current }) =>
      runInAction(() => subscriptionId.set(current.id)),
    );
    isPrepared = true;
  };
  return {
    get id() {
      return subscriptionId.get();
    },
    get isOpen() {
      return isOpen;
    },
    async open(account) {
      if (!appId) return false;
      await prepare();
      // Closing Firebase also unregisters an iPhone from OneSignal, which registers it only once in a run.
      if (system === 'ios') await PushNotifications.register();
      await OneSignal.login(account);
      isOpen = true;
      const id = await OneSignal.User.pushSubscription.getIdAsync();
      runInAction(() => subscriptionId.set(id ?? undefined));
      return true;
    },
    // Also without `open`: an earlier run may have signed in.
    async close() {
      if (!appId) return;
      isOpen = false;
      await prepare();
      await OneSignal.logout();
    },
  };
}
