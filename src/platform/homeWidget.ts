/** The widget on the phone's home screen, which shows what the app gives it. */
export interface HomeWidget {
  /** Keeps the values for it, each under its name, and lets it draw itself anew. */
  show(values: Record<string, string | boolean>): Promise<void>;
  /**
   * Calls when the user asks the widget for news, and every quarter of an hour, also while the app is in the background.
   * The result ends it.
   */
  onRefresh(refresh: () => Promise<void>): () => void;
}

const quarter = 900_000;

/** The stand-in for a phone's home screen is another page of this browser, "/widget". */
export function standInHomeWidget(): HomeWidget {
  return {
    async show(values) {
      for (const [name, value] of Object.entries(values)) localStorage.setItem(`widget.${name}`, String(value));
    },
    onRefresh(refresh) {
      const channel = new BroadcastChannel('widget');
      channel.addEventListener('message', ({ data }) => data === 'refreshclicked' && void refresh());
      const timer = setInterval(() => void refresh(), quarter);
      return () => {
        channel.close();
        clearInterval(timer);
      };
    },
  };
}
