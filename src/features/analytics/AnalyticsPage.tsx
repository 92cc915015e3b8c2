import { observer } from 'mobx-react-lite';
import { catalogText } from '../../core/texts/catalogTexts';
import { twoDigits } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useHolder, useIsShown } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { AnalyticsList } from './analyticsList';
import AnalyticsRecordPage from './AnalyticsRecordPage';
import { AnalyticsRows } from './AnalyticsRows';
import { RefreshButton } from './RefreshButton';

/** Lists the analytics templates: zones for objects, and reports of the time spent in them. */
export default observer(function AnalyticsPage() {
  const { app, navigator } = useServices();
  const list = useHolder(() => new AnalyticsList(app));
  const isShown = useIsShown();
  const title = catalogText('controllers.main.analytics');

  const openTemplate = async (id: number) => {
    const refresh = () => list.pages.refresh();
    await navigator.push(AnalyticsRecordPage, { id, onLateChange: () => void refresh() });
    await refresh();
  };
  const createTemplate = async () => {
    const id = await list.create(`${catalogText('app.analyticsFrom')} ${today()}`);
    if (id !== undefined && isShown()) await openTemplate(id);
  };
  const actions = (
    <>
      <RefreshButton source={list.pages} work={list.work} onPress={() => void list.pages.refresh()} />
      <Button
        kind="round"
        icon="plus"
        label={catalogText('app.analyticsAdd')}
        isDisabled={!list.canBegin}
        onPress={() => void createTemplate()}
        id="analytics.create"
      />
    </>
  );
  return (
    <PageFrame bar={<TitleBar title={title} action={actions} />}>
      <PullToRefresh onRefresh={() => list.pages.refresh()}>
        <AnalyticsRows list={list} onOpen={(id) => void openTemplate(id)} onCreate={() => void createTemplate()} />
      </PullToRefresh>
    </PageFrame>
  );
});

/** "05.03.24" */
function today(): string {
  const { year, month, day } = toDisplayTime(new Date());
  return [day, month, year % 100].map(twoDigits).join('.');
}
