import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';

/** Shows the phone's own user their home on the phone's widget. */
export default function beginHomeWidget(services: Services): void | (() => void) {
  const { platform, session } = services.app;
  if (!session.isOwn) return undefined;
  let endUpdates = () => {};
  let isOver = false;
  const startUpdates = async () => {
    const widget = await platform.homeWidget();
    if (!widget) return;
    const { WidgetFeed } = await import('../../widgetFeed');
    if (isOver) return;
    const feed = new WidgetFeed(widget, services);
    // An administrator of the old cabinet can act as another user for a while.
    const refresh = async (timeUp?: AbortSignal) => {
      if (session.isOwn) await feed.refresh(timeUp);
    };
    const stopAsking = widget.onRefresh(refresh);
    endUpdates = () => {
      stopAsking();
      void feed.close();
    };
    await refresh();
  };
  startUpdates().catch((failure: unknown) => logLine(`Widget not begun: ${failure}`));
  return () => {
    isOver = true;
    endUpdates();
  };
}
