import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { BackgroundFetch } from '@transistorsoft/capacitor-background-fetch';
import { WidgetBridgePlugin } from 'capacitor-widget-bridge';
import { buildSettings } from './buildSettings';
import { emptyWidget, type HomeWidget } from './homeWidget';

/** The widget reads the values from a store shared with the app. Its refresh button opens a deep link of the app. */
export async function phoneHomeWidget(): Promise<HomeWidget | undefined> {
  const { group, provider } = buildSettings.widget ?? {};
  if (!group || !provider) return undefined;
  // An iPhone finds its widgets by itself, and rejects the call.
  if (Capacitor.getPlatform() === 'android') await WidgetBridgePlugin.setRegisteredWidgets({ widgets: [provider] });
  const show: HomeWidget['show'] = async (values) => {
    for (const [key, value] of Object.entries(values))
      await WidgetBridgePlugin.setItem({ key, group, value: String(value) });
    await WidgetBridgePlugin.reloadAllTimelines();
  };
  return {
    show,
    clear: () => show(emptyWidget),
    onRefresh(refresh) {
      const listener = App.addListener('appUrlOpen', ({ url }) => {
        if (url.includes('refreshclicked')) void refresh();
      });
      let timeUp = new AbortController();
      const refreshInBackground = async (taskId: string) => {
        timeUp = new AbortController();
        await refresh(timeUp.signal);
        await BackgroundFetch.finish(taskId);
      };
      void BackgroundFetch.configure(
        { minimumFetchInterval: 15 },
        (taskId) => void refreshInBackground(taskId),
        (taskId) => {
          timeUp.abort();
          void BackgroundFetch.finish(taskId);
        },
      );
      return () => {
        void listener.then((handle) => handle.remove());
        void BackgroundFetch.stop();
      };
    },
  };
}
