/** Tells those who listen now; nothing is kept for later ones. */
export class Signal<T> {
  private readonly listeners = new Set<(value: T) => void>();

  /** The result ends it. */
  listen(listener: (value: T) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  emit(value: T): void {
    for (const listener of this.listeners) listener(value);
  }
}
