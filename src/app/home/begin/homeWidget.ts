import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';
import { WidgetFeed } from '../../homeWidget';

export default function beginHomeWidget(services: Services): () => void {
  const { platform, session } = services.app;
  let end = () => {};
  let isOver = session.isDemo;
  const begin = async () => {
    const widget = isOver ? undefined : await platform.homeWidget();
    if (!widget || isOver) return;
    const feed = new WidgetFeed(widget, services);
    const stopAsking = widget.onRefresh(() => feed.refresh());
    end = () => {
      stopAsking();
      void feed.close();
    };
    await feed.refresh();
  };
  begin().catch((failure: unknown) => logLine(`Widget not begun: ${failure}`));
  return () => {
    isOver = true;
    end();
  };
}
