import { isRefusal } from '../api/errors';
import type { NamedRecord } from './tables';

interface List {
  readonly items: readonly NamedRecord[];
  readonly isLoaded: boolean;
  readonly failure: unknown;
}

/**
 * Something new on a list of the cloud. It is made once, however often that is tried: where no answer comes, the list
 * tells whether it is there.
 */
export class NewEntry {
  private id: number | undefined;
  /** What may have been made without an answer, and what was there before, if that is known. */
  private sought: { name?: string; known?: ReadonlySet<number> } | undefined;

  constructor(
    private readonly list: List,
    private readonly reload: () => Promise<void>,
  ) {}

  /**
   * Gives its id, if the cloud tells one, and whether an earlier attempt has made it, which may have said otherwise.
   * @param name undefined if the cloud chooses one
   */
  async make<T extends number | undefined>(
    name: string | undefined,
    send: () => Promise<T>,
  ): Promise<{ id: T | number; isEarlier: boolean }> {
    const earlier = this.id ?? (await this.find());
    const id = earlier ?? (await this.send(name, send));
    this.id = id;
    return { id, isEarlier: earlier !== undefined };
  }

  private async send<T extends number | undefined>(
    name: string | undefined,
    send: () => Promise<T>,
  ): Promise<T | number> {
    const { items, isLoaded } = this.list;
    try {
      const id = await send();
      void this.reload();
      return id;
    } catch (failure) {
      if (isRefusal(failure)) throw failure;
      this.sought = { name, known: isLoaded ? new Set(items.map((item) => item.id)) : undefined };
      const id = await this.find().catch(() => undefined);
      if (id === undefined) throw failure;
      return id;
    }
  }

  private async find(): Promise<number | undefined> {
    if (!this.sought) return undefined;
    const { name, known } = this.sought;
    await this.reload();
    // It must not be made again before this is known.
    if (this.list.failure) throw this.list.failure;
    // Else an older one of the same name could be taken for it.
    return known && this.list.items.find((item) => !known.has(item.id) && item.name === (name ?? item.name))?.id;
  }
}
