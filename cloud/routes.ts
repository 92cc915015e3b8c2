/** What each method and path leads to. In a pattern ":id" stands for a number, any other ":name" for one segment. */
export class Routes<T> {
  private readonly entries = new Map<string, { method: string; pattern: RegExp; target: T }>();

  /** Adds a route, or replaces its target, so that tests can script an answer. */
  add(method: string, path: string, target: T) {
    const source = trimmed(path)
      .replaceAll('.', '\\.')
      .replaceAll(/:(\w+)/g, (_, name) => `(?<${name}>${name === 'id' ? '\\d+' : '[^/]+'})`);
    this.entries.set(`${method} ${trimmed(path)}`, { method, pattern: new RegExp(`^${source}$`), target });
  }

  find(method: string, path: string): { target: T; names: Record<string, string> } | undefined {
    for (const entry of this.entries.values()) {
      const match = entry.method === method && entry.pattern.exec(trimmed(path));
      if (match) return { target: entry.target, names: { ...match.groups } };
    }
    return undefined;
  }
}

const trimmed = (path: string) => path.replaceAll(/^\/+|\/+$/g, '');
