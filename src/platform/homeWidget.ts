/** The widget on the phone's home screen. It shows the values that the app stores for it. */
export interface HomeWidget {
  /** Stores the values by name, and redraws the widget. */
  show(values: Record<string, string | boolean>): Promise<void>;
  /** Removes the home's data from the widget. */
  clear(): Promise<void>;
  /**
   * Calls `refresh` when the user taps the widget's refresh button, and every quarter of an hour, also in the
   * background. `timeUp` aborts when the phone is about to suspend the app. Returns the function that ends it.
   */
  onRefresh(refresh: (timeUp?: AbortSignal) => Promise<void>): () => void;
}

export const emptyWidget = {
  names: '',
  states: '',
  statesNumbers: '',
  types: '',
  stateColors: '',
  refreshBegin: false,
};

const refreshInterval = 900_000;

/** Simulates the widget in a browser, where the page "/widget" shows it. */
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
      const timer = setInterval(() => void refresh(), refreshInterval);
      return () => {
        channel.close();
        clearInterval(timer);
      };
    },
  };
}
