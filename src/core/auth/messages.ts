import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Preferences } from '../../platform/preferences';
import { attempt, Queue } from '../settings/storing';

const dismissedKey = 'server_messages_dismissed';
const rememberedCount = 50;

/** A message about the account that the user must see. */
export interface ServerMessage {
  /** Unique among the waiting messages. */
  id: string;
  /** A blocking message closes only by its button. */
  kind: 'info' | 'warning' | 'blocking';
  title: string;
  text: string;
  /** The label of the button that runs the message's action. */
  button?: string;
  /** Never shown again once the user has closed it. */
  isOnce?: boolean;
}

export interface MessageListener {
  /** Called when the message appears. */
  shown?(): void;
  action?(): void;
}

interface Entry {
  message: ServerMessage;
  listener: MessageListener;
}

/** Shows the messages one after another. A sign-in holds them back until its home is open. */
export class ServerMessages {
  current: { message: ServerMessage; close(byButton: boolean): void } | undefined = undefined;
  private isHolding = false;
  private readonly heldEntries = new Map<string, Entry>();
  private readonly waitingIds = new Set<string>();
  private readonly queue = new Queue();

  constructor(private readonly preferences: Preferences) {
    makeAutoObservable<ServerMessages, 'preferences' | 'isHolding' | 'heldEntries' | 'waitingIds' | 'queue'>(this, {
      current: observableRef,
      preferences: false,
      isHolding: false,
      heldEntries: false,
      waitingIds: false,
      queue: false,
    });
  }

  /** Resolves once the user has closed the message; at once if it is held or already waiting. */
  async show(message: ServerMessage, listener: MessageListener = {}): Promise<void> {
    if (this.isHolding) this.heldEntries.set(message.id, { message, listener });
    else await this.enqueue({ message, listener });
  }

  /** Holds back all further messages until `release`. */
  hold(): void {
    this.isHolding = true;
  }

  /** Resolves once the user has closed all held messages. */
  async release(): Promise<void> {
    const entries = [...this.heldEntries.values()];
    this.discard();
    await Promise.all(entries.map((entry) => this.enqueue(entry)));
  }

  /** Stops holding messages back, and drops those that were held. */
  discard(): void {
    this.isHolding = false;
    this.heldEntries.clear();
  }

  private async enqueue(entry: Entry): Promise<void> {
    const { id } = entry.message;
    if (this.waitingIds.has(id)) return;
    this.waitingIds.add(id);
    try {
      await this.queue.run(() => this.present(entry));
    } finally {
      this.waitingIds.delete(id);
    }
  }

  private async present({ message, listener }: Entry): Promise<void> {
    if (message.isOnce && (await this.readDismissed()).includes(message.id)) return;
    const isByButton = await new Promise<boolean>((close) => {
      runInAction(() => (this.current = { message, close }));
      listener.shown?.();
    });
    runInAction(() => (this.current = undefined));
    if (message.isOnce) await this.saveDismissed(message.id);
    if (isByButton) listener.action?.();
  }

  private async readDismissed(): Promise<string[]> {
    return (await attempt('message memory unreadable: ', () => this.preferences.readTexts(dismissedKey))) ?? [];
  }

  private async saveDismissed(id: string): Promise<void> {
    const otherIds = (await this.readDismissed()).filter((other) => other !== id);
    await attempt('message memory not saved: ', () =>
      this.preferences.write(dismissedKey, [...otherIds, id].slice(-rememberedCount)),
    );
  }
}
