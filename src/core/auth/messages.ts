import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Preferences } from '../../platform/preferences';
import { attempt, Queue } from '../settings/storing';

const dismissedKey = 'server_messages_dismissed';
const memory = 50;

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
  on: MessageListener;
}

/** Shows the messages one after another. A sign-in holds them back until its home is open. */
export class ServerMessages {
  current: { message: ServerMessage; close(byButton: boolean): void } | undefined = undefined;
  private isHeld = false;
  private readonly held = new Map<string, Entry>();
  private readonly waiting = new Set<string>();
  private readonly queue = new Queue();

  constructor(private readonly preferences: Preferences) {
    makeAutoObservable<ServerMessages, 'preferences' | 'isHeld' | 'held' | 'waiting' | 'queue'>(this, {
      current: observableRef,
      preferences: false,
      isHeld: false,
      held: false,
      waiting: false,
      queue: false,
    });
  }

  /** Resolves once the user has closed the message; at once if it is held or already waiting. */
  async show(message: ServerMessage, on: MessageListener = {}): Promise<void> {
    if (this.isHeld) this.held.set(message.id, { message, on });
    else await this.enqueue({ message, on });
  }

  /** Holds back all further messages until `release`. */
  hold(): void {
    this.isHeld = true;
  }

  /** Resolves once the user has closed all held messages. */
  async release(): Promise<void> {
    const entries = [...this.held.values()];
    this.discard();
    await Promise.all(entries.map((entry) => this.enqueue(entry)));
  }

  /** Stops holding messages back, and drops those that were held. */
  discard(): void {
    this.isHeld = false;
    this.held.clear();
  }

  private async enqueue(entry: Entry): Promise<void> {
    const { id } = entry.message;
    if (this.waiting.has(id)) return;
    this.waiting.add(id);
    try {
      await this.queue.run(() => this.present(entry));
    } finally {
      this.waiting.delete(id);
    }
  }

  private async present({ message, on }: Entry): Promise<void> {
    if (message.isOnce && (await this.dismissed()).includes(message.id)) return;
    const isChosen = await new Promise<boolean>((close) => {
      runInAction(() => (this.current = { message, close }));
      on.shown?.();
    });
    runInAction(() => (this.current = undefined));
    if (message.isOnce) await this.remember(message.id);
    if (isChosen) on.action?.();
  }

  private async dismissed(): Promise<string[]> {
    return (await attempt('message memory unreadable: ', () => this.preferences.readTexts(dismissedKey))) ?? [];
  }

  private async remember(id: string): Promise<void> {
    const others = (await this.dismissed()).filter((other) => other !== id);
    await attempt('message memory not saved: ', () =>
      this.preferences.write(dismissedKey, [...others, id].slice(-memory)),
    );
  }
}
