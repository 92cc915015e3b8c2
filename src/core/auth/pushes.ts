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
  private phone: Promise<PhonePushes | undefined> | undefined;
  /** Whether arriving pushes are for the current account; otherwise they are late ones for the previous account. */
  private isHearing = false;
  private tell: (push: PushMessage) => void = () => {};
  /** Opens and closes the services in the order of the sign-ins. */
  private readonly steps = new Queue();
  private readonly entries = new Queue();

  constructor(private readonly services: PushesServices) {
    makeAutoObservable<Pushes, 'service' | 'phone' | 'isHearing' | 'tell' | 'steps' | 'entries' | 'services'>(this, {
      service: observableRef,
      phone: false,
      isHearing: false,
      tell: false,
      steps: false,
      entries: false,
      services: false,
    });
  }

  /** This phone's id at the push service of the account's cabinet; undefined for guests and visiting administrators. */
  get id(): string | undefined {
    return this.services.session.isOwn ? this.service?.id : undefined;
  }

  /** Called for each push that the user taps, even one that has started the app. */
  onTap(tell: (push: PushMessage) => void): void {
    this.tell = tell;
  }

  /** Asks the user whether pushes may appear. */
  async ask(): Promise<boolean> {
    const phone = await this.connect();
    if (!phone) return false;
    const endPrompt = this.services.foreground.keepActive();
    const isAllowed = await phone.ask().finally(endPrompt);
    runInAction(() => (this.isAllowed = isAllowed));
    return isAllowed;
  }

  /**
   * Has the account's pushes sent to this phone until the returned function is called. Guests get none, nor does an
   * administrator who visits an account.
   */
  begin(): () => void {
    const { access, session, foreground } = this.services;
    const { account } = session;
    if (!account || !session.isOwn) return () => {};
    const { cabinet } = access;
    const ends: (() => void)[] = [];
    let isOver = false;

    const open = async () => {
      if (isOver) return;
      // The services of the previous account may have been open until now.
      this.isHearing = true;
      const phone = await this.connect();
      if (!phone || isOver) return;
      const service = cabinet === 'new' ? phone.firebase : phone.oneSignal;
      if (!(await service.open(account.email))) return logLine('This phone has no push service');
      runInAction(() => (this.service = service));
      // The account has signed out meanwhile, which closes the service.
      if (isOver) return;
      const report = (id: string) => (cabinet === 'new' ? this.reportToken(phone, id) : this.reportPlayer(id));
      ends.push(
        reaction(
          () => this.id,
          (id) => id && void report(id),
          { fireImmediately: true },
        ),
        reaction(
          () => foreground.isActive,
          (isActive) => isActive && void this.look(phone, cabinet === 'new'),
          { fireImmediately: true },
        ),
      );
      void attempt('Push permission not asked for: ', () => this.askFirst(cabinet));
    };
    const close = async () => {
      const { service } = this;
      runInAction(() => (this.service = undefined));
      await service?.close();
    };
    void this.steps.run(() => attempt('Push service failed: ', open));
    return () => {
      isOver = true;
      for (const end of ends) end();
      void this.steps.run(() => attempt('Push service not closed: ', close));
    };
  }

  /** Removes all received pushes from the history and from the phone's screen. */
  async clear(): Promise<void> {
    const { pushHistory } = this.services;
    await this.entries.run(() => pushHistory.clear());
    void attempt('Pushes not taken from the screen: ', async () => (await this.connect())?.clearScreen());
  }

  /** Removes the account's pushes, and closes the services, since an earlier run may have registered the phone. */
  async forget(): Promise<void> {
    const { settings, pushHistory } = this.services;
    this.isHearing = false;
    const close = async () => {
      const phone = await this.connect();
      runInAction(() => (this.service = undefined));
      // The old cabinet's service isn't even started if it was never used.
      await Promise.all([phone?.firebase.close(), settings.current.pushPlayerId && phone?.oneSignal.close()]);
    };
    void this.steps.run(() => attempt('Push services not closed: ', close));
    await Promise.all([this.clear(), pushHistory.clearOld()]);
  }

  private connect(): Promise<PhonePushes | undefined> {
    this.phone ??= this.load().catch((failure: unknown) => {
      this.phone = undefined;
      throw failure;
    });
    return this.phone;
  }

  /** Pushes that waited for a listener arrive at once. */
  private async load(): Promise<PhonePushes | undefined> {
    const phone = await this.services.platform.pushes();
    phone?.onMessage((push) => {
      if (!this.isHearing) return;
      void this.keep([push]);
      if (push.title !== undefined || push.body !== undefined) void attempt('Push not shown: ', () => phone.show(push));
    });
    phone?.onTap((push) => {
      if (!this.isHearing) return;
      void this.keep([push]);
      this.tell(push);
    });
    return phone;
  }

  /** The old cabinet asks only once. The new one asks at each sign-in, since the phone remembers the user's answer. */
  private async askFirst(cabinet: Access['cabinet']): Promise<void> {
    const { settings } = this.services;
    if (cabinet === 'old' && settings.current.pushEnableAsked) return;
    await this.ask();
    if (cabinet === 'old') await settings.change({ pushEnableAsked: true });
  }

  private async reportToken({ system: platform }: PhonePushes, token: string): Promise<void> {
    const { newCabinet } = this.services;
    await attempt('Push token not sent: ', () => newCabinet.v3Call('mobile/token', 'POST', { platform, token }));
  }

  /** The cloud registers a phone that asks for its push settings. */
  private async reportPlayer(id: string): Promise<void> {
    const { settings, oldCabinet } = this.services;
    if (settings.current.pushPlayerId !== id) await settings.change({ pushPlayerId: id });
    const params = { player_id: id };
    await attempt('Push settings not loaded: ', () =>
      oldCabinet.legacyRequest('user/get_push_settings', { params, quiet: true }),
    );
  }

  /** Pushes that arrived while the app was away are still on the phone's screen. */
  private async look(phone: PhonePushes, isKept: boolean): Promise<void> {
    await attempt('Pushes not looked up: ', async () => {
      const isAllowed = await phone.isAllowed();
      runInAction(() => (this.isAllowed = isAllowed));
      if (isKept) await this.keep(await phone.shown());
    });
  }

  /** Each once, however often the phone reports it. */
  private keep(pushes: readonly PushMessage[]): Promise<void> {
    const { pushHistory, platform } = this.services;
    return this.entries.run(async () => {
      if (!pushes.length) return;
      const kept = new Set((await pushHistory.read()).map(({ tag }) => tag));
      for (const { title = '', body = '', data, tag } of pushes) {
        if (tag && kept.has(tag)) continue;
        const receivedAt = new Date();
        const timeStamp = receiptTime(receivedAt, platform.language);
        // One after the other, in the order of their arrival
        await pushHistory.add({ timeStamp, title, body, data, receivedAt, tag });
      }
    });
  }
}
