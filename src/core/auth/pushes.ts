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

/** Lets the cloud reach this phone while somebody is signed in, and keeps what has come. Without a service nothing happens. */
export class Pushes {
  /** Whether they may appear on the phone's screen. */
  isAllowed = false;
  private service: PushService | undefined = undefined;
  private phone: Promise<PhonePushes | undefined> | undefined;
  private isConnected = false;
  /** Whether what comes is for the account that is signed in; else it is late, and was for the last one. */
  private isHearing = false;
  private tell: (push: PushMessage) => void = () => {};
  /** Opens and closes the services in the order of the sign-ins. */
  private readonly steps = new Queue();
  private readonly entries = new Queue();

  constructor(private readonly services: PushesServices) {
    makeAutoObservable<
      Pushes,
      'service' | 'phone' | 'isConnected' | 'isHearing' | 'tell' | 'steps' | 'entries' | 'services'
    >(this, {
      service: observableRef,
      phone: false,
      isConnected: false,
      isHearing: false,
      tell: false,
      steps: false,
      entries: false,
      services: false,
    });
  }

  /** What this phone is called at the push service of the account's cabinet; whoever only visits doesn't give it away. */
  get id(): string | undefined {
    return this.services.session.isOwn ? this.service?.id : undefined;
  }

  /** Tells of each push that the user taps, also of one that has started the app. */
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
   * From now on the signed-in account's pushes come to this phone, until the result is called. Guests get none, nor does
   * an administrator who visits an account.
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
      // Until now the services of the account before may have been open.
      this.isHearing = true;
      const phone = await this.connect();
      if (!phone || isOver) return;
      const service = cabinet === 'new' ? phone.firebase : phone.oneSignal;
      if (!(await service.open(account.email))) return logLine('This phone has no push service');
      runInAction(() => (this.service = service));
      // The account has left meanwhile; its end closes the service.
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

  /** Leaves nothing that has come, in the history and on the phone's screen. */
  async clear(): Promise<void> {
    const { pushHistory } = this.services;
    await this.entries.run(() => pushHistory.clear());
    void attempt('Pushes not taken from the screen: ', async () => (await this.load())?.clearScreen());
  }

  /** The next account finds none of this one's pushes. It may have registered the phone in an earlier run. */
  async forget(): Promise<void> {
    const { settings, pushHistory } = this.services;
    this.isHearing = false;
    const close = async () => {
      const phone = await this.connect();
      runInAction(() => (this.service = undefined));
      // The old cabinet's service isn't even begun where it has never been used.
      await Promise.all([phone?.firebase.close(), settings.current.pushPlayerId && phone?.oneSignal.close()]);
    };
    void this.steps.run(() => attempt('Push services not closed: ', close));
    await Promise.all([this.clear(), pushHistory.clearOld()]);
  }

  private load(): Promise<PhonePushes | undefined> {
    this.phone ??= this.services.platform.pushes().catch((failure: unknown) => {
      this.phone = undefined;
      throw failure;
    });
    return this.phone;
  }

  /** What has waited in the phone until somebody listens comes at once. */
  private async connect(): Promise<PhonePushes | undefined> {
    const phone = await this.load();
    if (!phone || this.isConnected) return phone;
    this.isConnected = true;
    phone.onMessage((push) => {
      if (!this.isHearing) return;
      void this.keep([push]);
      if (push.title !== undefined || push.body !== undefined) void attempt('Push not shown: ', () => phone.show(push));
    });
    phone.onTap((push) => {
      if (!this.isHearing) return;
      void this.keep([push]);
      this.tell(push);
    });
    return phone;
  }

  /** The old cabinet asks once and never again; where the new one does, the phone itself knows an earlier answer. */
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

  /** Whoever asks for the settings of a phone makes it known. */
  private async reportPlayer(id: string): Promise<void> {
    const { settings, oldCabinet } = this.services;
    if (settings.current.pushPlayerId !== id) await settings.change({ pushPlayerId: id });
    const params = { player_id: id };
    await attempt('Push settings not loaded: ', () =>
      oldCabinet.legacyRequest('user/get_push_settings', { params, quiet: true }),
    );
  }

  /** What has come while the app was away still lies on the phone's screen. */
  private async look(phone: PhonePushes, isKept: boolean): Promise<void> {
    await attempt('Pushes not looked up: ', async () => {
      const isAllowed = await phone.isAllowed();
      runInAction(() => (this.isAllowed = isAllowed));
      if (isKept) await this.keep(await phone.shown());
    });
  }

  /** Each once, however often the phone tells of it. */
  private keep(pushes: readonly PushMessage[]): Promise<void> {
    const { pushHistory, platform } = this.services;
    return this.entries.run(async () => {
      if (!pushes.length) return;
      const kept = new Set((await pushHistory.read()).map(({ tag }) => tag));
      for (const { title = '', body = '', data, tag } of pushes) {
        if (tag && kept.has(tag)) continue;
        const receivedAt = new Date();
        const timeStamp = receiptTime(receivedAt, platform.language);
        // One after the other, in the order in which they came
        await pushHistory.add({ timeStamp, title, body, data, receivedAt, tag });
      }
    });
  }
}
