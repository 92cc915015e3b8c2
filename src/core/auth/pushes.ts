import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { PhonePushes, PushMessage, PushService } from '../../platform/pushes';
import type { Access } from '../api/access';
import type { Foreground } from '../api/foreground';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import { logLine } from '../log/logLine';
import type { Settings } from '../settings/appSettings';
import { type PushHistory, receiptTime } from '../settings/pushHistory';
import { attempt, Queue } from '../settings/storing';
import type { Session } from './session';

export interface PushesServices {
  platform: { language: string; pushes(): Promise<PhonePushes | undefined> };
  access: Access;
  foreground: Foreground;
  session: Pick<Session, 'account' | 'isOwn'>;
  settings: Settings;
  newCabinet: Pick<NewCabinetClient, 'v3Call'>;
  oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>;
  pushHistory: PushHistory;
}

/** Registers this phone for pushes while a user is signed in, and keeps them. Does nothing without a push service. */
export class Pushes {
  /** Whether pushes may appear on the phone's screen. */
  isAllowed = false;
  private service: PushService | undefined = undefined;
  private connection: Promise<PhonePushes | undefined> | undefined;
  /** Whether arriving pushes are for the current account; otherwise they are late ones for the previous account. */
  private acceptsPushes = false;
  private tapListener: (push: PushMessage) => void = () => {};
  /** Opens and closes the services in the order of the sign-ins. */
  private readonly serviceQueue = new Queue();
  private readonly historyQueue = new Queue();

  constructor(private readonly services: PushesServices) {
    makeAutoObservable<
      Pushes,
      'service' | 'connection' | 'acceptsPushes' | 'tapListener' | 'serviceQueue' | 'historyQueue' | 'services'
    >(this, {
      service: observableRef,
      connection: false,
      acceptsPushes: false,
      tapListener: false,
      serviceQueue: false,
      historyQueue: false,
      services: false,
    });
  }

  /** This phone's id at the push service of the account's cabinet; undefined for guests and visiting administrators. */
  get id(): string | undefined {
    return this.services.session.isOwn ? this.service?.id : undefined;
  }

  /** Called for each push that the user taps, even one that has started the app. */
  onTap(listener: (push: PushMessage) => void): void {
    this.tapListener = listener;
  }

  /** Asks the user whether pushes may appear. */
  async askPermission(): Promise<boolean> {
    const phone = await this.connect();
    if (!phone) return false;
    const endPrompt = this.services.foreground.keepActive();
    const isAllowed = await phone.requestPermission().finally(endPrompt);
    runInAction(() => (this.isAllowed = isAllowed));
    return isAllowed;
  }

  /**
   * Has the account's pushes sent to this phone until the returned function is called. Guests get none, nor does an
   * administrator who visits an account.
   */
  begin(): () => void {
    const { access, session } = this.services;
    const { account } = session;
    if (!account || !session.isOwn) return () => {};
    const { cabinet } = access;
    const signOut = new AbortController();
    const open = () => this.openService(cabinet, account.email, signOut.signal);
    void this.serviceQueue.run(() => attempt('Push service failed: ', open));
    return () => {
      signOut.abort();
      void this.serviceQueue.run(() => attempt('Push service not closed: ', () => this.closeService()));
    };
  }

  /** Removes all received pushes from the history and from the phone's screen. */
  async clear(): Promise<void> {
    const { pushHistory } = this.services;
    await this.historyQueue.run(() => pushHistory.clear());
    void attempt('Pushes not taken from the screen: ', async () => (await this.connect())?.clearScreen());
  }

  /** Removes the account's pushes, and closes the services, since an earlier run may have registered the phone. */
  async forget(): Promise<void> {
    const { settings, pushHistory } = this.services;
    this.acceptsPushes = false;
    const close = async () => {
      const phone = await this.connect();
      runInAction(() => (this.service = undefined));
      // The old cabinet's service isn't even started if it was never used.
      await Promise.all([phone?.firebase.close(), settings.current.pushPlayerId && phone?.oneSignal.close()]);
    };
    void this.serviceQueue.run(() => attempt('Push services not closed: ', close));
    await Promise.all([this.clear(), pushHistory.clearOld()]);
  }

  private async openService(cabinet: Access['cabinet'], email: string, signOut: AbortSignal): Promise<void> {
    if (signOut.aborted) return;
    // The services of the previous account may have been open until now.
    this.acceptsPushes = true;
    const phone = await this.connect();
    if (!phone || signOut.aborted) return;
    const service = cabinet === 'new' ? phone.firebase : phone.oneSignal;
    if (!(await service.open(email))) return logLine('This phone has no push service');
    runInAction(() => (this.service = service));
    // The account has signed out meanwhile, which closes the service.
    if (signOut.aborted) return;
    this.followPhone(phone, cabinet, signOut);
    void attempt('Push permission not asked for: ', () => this.askAfterSignIn(cabinet));
  }

  private async closeService(): Promise<void> {
    const { service } = this;
    this.service = undefined;
    await service?.close();
  }

  /** Reports the phone's id to the cabinet, and reads the phone's screen whenever the app becomes active. */
  private followPhone(phone: PhonePushes, cabinet: Access['cabinet'], signOut: AbortSignal): void {
    const { foreground } = this.services;
    let registeredId: string | undefined;
    const register = async (id: string) => {
      await (cabinet === 'new' ? this.reportToken(phone, id) : this.reportPlayer(id));
      registeredId = id;
    };
    const options = { fireImmediately: true, signal: signOut };
    // The id can arrive in the background, and a failed request is repeated when the app is back.
    reaction(
      () => foreground.isActive && this.id,
      (id) => id && id !== registeredId && void attempt('Phone not registered for pushes: ', () => register(id)),
      options,
    );
    reaction(
      () => foreground.isActive,
      (isActive) => isActive && void this.readScreen(phone, cabinet === 'new'),
      options,
    );
  }

  private connect(): Promise<PhonePushes | undefined> {
    this.connection ??= this.openPhone().catch((failure: unknown) => {
      this.connection = undefined;
      throw failure;
    });
    return this.connection;
  }

  /** Pushes that waited for a listener arrive at once. */
  private async openPhone(): Promise<PhonePushes | undefined> {
    const phone = await this.services.platform.pushes();
    phone?.onMessage((push) => {
      if (!this.acceptsPushes) return;
      void this.savePushes([push]);
      if (push.title !== undefined || push.body !== undefined) void attempt('Push not shown: ', () => phone.show(push));
    });
    phone?.onTap((push) => {
      if (!this.acceptsPushes) return;
      void this.savePushes([push]);
      this.tapListener(push);
    });
    return phone;
  }

  /** The old cabinet asks only once. The new one asks at each sign-in, since the phone remembers the user's answer. */
  private async askAfterSignIn(cabinet: Access['cabinet']): Promise<void> {
    const { settings } = this.services;
    if (cabinet === 'old' && settings.current.pushEnableAsked) return;
    await this.askPermission();
    if (cabinet === 'old') await settings.change({ pushEnableAsked: true });
  }

  private async reportToken({ system: platform }: PhonePushes, token: string): Promise<void> {
    await this.services.newCabinet.v3Call('mobile/token', 'POST', { platform, token });
  }

  /** The cloud registers a phone that asks for its push settings. */
  private async reportPlayer(id: string): Promise<void> {
    const { settings, oldCabinet } = this.services;
    if (settings.current.pushPlayerId !== id) await settings.change({ pushPlayerId: id });
    await oldCabinet.legacyRequest('user/get_push_settings', { params: { player_id: id }, quiet: true });
  }

  /** Pushes that arrived while the app was away are still on the phone's screen. */
  private async readScreen(phone: PhonePushes, isSaved: boolean): Promise<void> {
    await attempt('Pushes not looked up: ', async () => {
      const isAllowed = await phone.isAllowed();
      runInAction(() => (this.isAllowed = isAllowed));
      if (isSaved) await this.savePushes(await phone.shown());
    });
  }

  /** Each once, however often the phone reports it. */
  private savePushes(pushes: readonly PushMessage[]): Promise<void> {
    const { pushHistory, platform } = this.services;
    return this.historyQueue.run(async () => {
      if (!pushes.length) return;
      const savedTags = new Set((await pushHistory.read()).map(({ tag }) => tag));
      for (const { title = '', body = '', data, tag } of pushes) {
        if (tag && savedTags.has(tag)) continue;
        const receivedAt = new Date();
        const timeStamp = receiptTime(receivedAt, platform.language);
        // One after the other, in the order of their arrival
        await pushHistory.add({ timeStamp, title, body, data, receivedAt, tag });
      }
    });
  }
}
