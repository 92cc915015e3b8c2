/** The widget on the phone's home screen, which shows what the app gives it. */
export interface HomeWidget {
  /** Keeps the values for it, each under its name, and lets it draw itself anew. */
  show(values: Record<string, string | boolean>): Promise<void>;
  /** Leaves nothing of a home on it. */
  clear(): Promise<void>;
  /**
   * Calls when the user asks the widget for news, and every quarter of an hour, also while the app is in the background.
   * The result ends it.
   */
  onRefresh(refresh: () => Promise<void>): () => void;
}

export const emptyWidget = {
  names: '',
  states: '',
  statesNumbers: '',
  types: '',
  stateColors: '',
  refreshBegin: false,
};

const quarter = 900_000;

/** The stand-in for a phone's home screen is another page of this browser, "/widget". */
export function standInHomeWidget(): HomeWidget {
  const show: HomeWidget['show'] = async (values) => {
    for (const [name, value] of Object.entries(values)) localStorage.setItem(`widget.${name}`, String(value));
  };
  return {
    show,
    clear: () => show(emptyWidget),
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
