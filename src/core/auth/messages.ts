import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Preferences } from '../../platform/preferences';
import { attempt, Queue } from '../settings/storing';

const dismissedKey = 'server_messages_dismissed';
const memory = 50;

/** News of the account that the user must see. */
export interface ServerMessage {
  /** Never waits twice. */
  id: string;
  /** A blocking message is left by its button only. */
  kind: 'info' | 'warning' | 'blocking';
  title: string;
  text: string;
  /** The label of the button that runs the message's action. */
  button?: string;
  /** Not again once the user has closed it. */
  isOnce?: boolean;
}

export interface MessageListener {
  /** The user sees it now. */
  shown?(): void;
  action?(): void;
}

interface Entry {
  message: ServerMessage;
  on: MessageListener;
}

/** Shows the messages one after another; a sign-in holds them back until the home stands. */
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

  /** Ends once the user has closed it; at once for one that is held, or waits already. */
  async show(message: ServerMessage, on: MessageListener = {}): Promise<void> {
    if (this.isHeld) this.held.set(message.id, { message, on });
    else await this.enqueue({ message, on });
  }

  /** What is shown from now on waits for `release`. */
  hold(): void {
    this.isHeld = true;
  }

  /** Ends once the user has closed all that was held. */
  async release(): Promise<void> {
    const entries = [...this.held.values()];
    this.discard();
    await Promise.all(entries.map((entry) => this.enqueue(entry)));
  }

  /** Ends the holding, and what was held is never shown. */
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
