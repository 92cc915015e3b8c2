import { makeAutoObservable, observableRef } from 'mobx';
import type { OldCabinetClient } from '../../core/api/oldCabinet';
import { readJsonPath } from '../../core/json/read';
import { Loading } from '../../core/loading';
import { Queue } from '../../core/settings/storing';

export const pushKinds = [
  'alarm_events',
  'normal_events',
  'security_state',
  'system_events',
  'low_batt_events',
] as const;
export type PushKind = (typeof pushKinds)[number];

/** Undefined for settings that the cloud doesn't report. */
type Flags = Readonly<Partial<Record<PushKind, boolean>>>;

interface Change {
  readonly kind: PushKind;
  readonly isOn: boolean;
  /** Accepted by the cloud. */
  isSent: boolean;
}

type Client = Pick<OldCabinetClient, 'legacyRequest'>;

/** The queue of each client's requests: a reopened page loads only after the changes that were still in flight. */
const requestQueues = new WeakMap<Client, Queue>();

/** The settings of the old cabinet's pushes to this phone. */
export class PushSettings {
  readonly storedFlags = new Loading(() => this.requests.run(() => this.fetch()));
  /** The user's changes, each kept until a later response includes it. */
  private changes: readonly Change[] = [];
  private readonly requests: Queue;

  /** @param phoneId the phone's id at its push service */
  constructor(
    private readonly oldCabinet: Client,
    private readonly phoneId: () => string | undefined,
  ) {
    this.requests = requestQueues.get(oldCabinet) ?? new Queue();
    requestQueues.set(oldCabinet, this.requests);
    makeAutoObservable<PushSettings, 'changes' | 'requests' | 'oldCabinet' | 'phoneId'>(this, {
      storedFlags: false,
      changes: observableRef,
      requests: false,
      oldCabinet: false,
      phoneId: false,
    });
  }

  get flags(): Flags {
    return { ...this.storedFlags.value, ...Object.fromEntries(this.changes.map(({ kind, isOn }) => [kind, isOn])) };
  }

  async load(): Promise<void> {
    const sent = this.changes.filter(({ isSent }) => isSent);
    await this.storedFlags.load();
    if (this.storedFlags.state === 'loaded') this.forget(sent);
  }

  /** Changes a setting; each request sends them all. After a refusal, rejects and restores the cloud's value. */
  async set(kind: PushKind, isOn: boolean): Promise<void> {
    const change: Change = { kind, isOn, isSent: false };
    this.changes = [...this.changes, change];
    try {
      await this.requests.run(() => this.send());
      change.isSent = true;
    } catch (failure) {
      // Later changes are still queued.
      this.forget([change]);
      void this.load();
      throw failure;
    }
  }

  close(): void {
    this.storedFlags.close();
  }

  private forget(changes: readonly Change[]) {
    this.changes = this.changes.filter((change) => !changes.includes(change));
  }

  private async send(): Promise<void> {
    const settings = Object.fromEntries(pushKinds.map((kind) => [kind, this.flags[kind] === true]));
    const params = { player_id: this.phoneId() ?? null, settings };
    await this.oldCabinet.legacyRequest('user/set_push_settings', { params, quiet: true });
  }

  private async fetch(): Promise<Flags> {
    const params = { player_id: this.phoneId() ?? null };
    const answer = await this.oldCabinet.legacyRequest('user/get_push_settings', { params, quiet: true });
    const flags: Partial<Record<PushKind, boolean>> = {};
    for (const kind of pushKinds) {
      const flag = readJsonPath(['settings', kind], answer, 'integer');
      if (flag !== undefined) flags[kind] = flag === 1;
    }
    return flags;
  }
}
