import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { catalogText } from '../../core/texts/catalogTexts';
import { Button } from '../../ui/basics/Button';
import { Segments } from '../../ui/choices/Segments';
import { askText } from '../../ui/dialogs/askText';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './analytics.module.css';
import { AnalyticsList } from './analyticsList';
import { AnalyticsRecord, TemplateRecord } from './analyticsRecord';
import { AnalyticsRows } from './AnalyticsRows';
import { exportReports } from './exportReports';
import { Objects } from './Objects';
import { pickReportPeriod } from './pickReportPeriod';
import { ProgressAndErrors } from './ProgressAndErrors';
import { RefreshButton } from './RefreshButton';
import { readReport, reportTitle } from './report';
import { ReportView } from './ReportView';
import { canOrderReport, type Template } from './template';
import { Zones } from './Zones';

interface AnalyticsRecordPageProps {
  id: number;
  isReport?: boolean;
  /** Called if the user has left a template during a change, once that has ended. */
  onLateChange?: () => void;
}

/** The page of one template or one report. */
export default function AnalyticsRecordPage({ id, isReport, onLateChange }: AnalyticsRecordPageProps) {
  return isReport ? <ReportPage id={id} /> : <TemplatePage id={id} onLateChange={onLateChange} />;
}

const ReportPage = observer(function ReportPage({ id }: { id: number }) {
  const services = useServices();
  const record = useHolder(() => new AnalyticsRecord(services.app, `analytics/reports/${id}`, readReport));
  const { loading, work } = record;
  const report = loading.value;
  const title = report ? reportTitle(report) : catalogText('controllers.main.analytics');
  const actions = (
    <>
      {report && (
        <Button
          kind="round"
          icon="qelvo-icon-share"
          label={catalogText('controllers.analyticsTemplate.export')}
          isDisabled={!work.canBegin}
          onPress={() => void exportReports(services, work, [id])}
          id="analytics.export"
        />
      )}
      <RefreshButton source={loading} work={work} onPress={() => void loading.load()} />
    </>
  );
  return (
    <PageFrame bar={<TitleBar title={title} action={actions} />}>
      <PullToRefresh onRefresh={() => loading.load()}>
        <ProgressAndErrors source={loading} work={work} />
        {report ? <ReportView report={report} /> : loading.state !== 'failed' && <Skeleton kind="cards" />}
      </PullToRefresh>
    </PageFrame>
  );
});

type TemplateTab = 'zones' | 'objects' | 'reports';

/** A template and the list of its reports, open while the page is. */
function useTemplate({ id, onLateChange }: AnalyticsRecordPageProps) {
  const { app } = useServices();
  return useHolder(() => {
    const record = new TemplateRecord(app, id);
    const reports = new AnalyticsList(app, id);
    return {
      record,
      reports,
      open() {
        record.open();
        reports.open();
      },
      close() {
        const { work } = record;
        if (onLateChange && work.isRunning) when(() => !work.isRunning, onLateChange);
        record.close();
        reports.close();
      },
    };
  });
}

const TemplatePage = observer(function TemplatePage(props: AnalyticsRecordPageProps) {
  const { app, navigator } = useServices();
  const { record, reports } = useTemplate(props);
  const [chosenTab, chooseTab] = useState<TemplateTab>();
  const { loading, work } = record;
  const template = loading.value;
  const title = template?.name ?? catalogText('controllers.main.analytics');

  const rename = async () => {
    const name = await askText(navigator, {
      title: catalogText('app.analyticsSettings'),
      label: catalogText('global.objectName'),
      value: template?.name,
      maxLength: 64,
      save: catalogText('app.save'),
      id: 'analytics.name',
    });
    if (name) await record.rename(name);
  };
  const orderReport = async () => {
    const period = await pickReportPeriod(navigator);
    if (!period) return;
    const isOrdered = await record.orderReport(period);
    // The cloud may be making the report even if its response was lost.
    reports.refreshSoon();
    if (!isOrdered) return;
    chooseTab('reports');
    const title = catalogText('controllers.analyticsTemplate.reportCreationRequested');
    app.notices.show({ title, tone: 'success' }, 4);
  };
  const openReport = async (report: number) => {
    await navigator.push(AnalyticsRecordPage, { id: report, isReport: true });
    await reports.pages.refresh();
  };

  const refresh = async () => void (await Promise.all([loading.load(), reports.pages.refresh()]));
  const actions = (
    <>
      {template && (
        <Button
          kind="round"
          icon="Pencil"
          label={catalogText('app.analyticsSettings')}
          isDisabled={!work.canBegin}
          onPress={() => void rename()}
          id="analytics.rename"
        />
      )}
      <RefreshButton source={loading} work={work} onPress={() => void refresh()} />
    </>
  );
  const tab = chosenTab ?? (template ? nextTab(template) : 'zones');
  return (
    <PageFrame bar={<TitleBar title={title} action={actions} />}>
      <PullToRefresh onRefresh={refresh}>
        <ProgressAndErrors source={loading} work={work} onRetry={() => void refresh()} />
        {template ? (
          <TemplateHeader
            template={template}
            tab={tab}
            onTab={chooseTab}
            canOrder={work.canBegin && canOrderReport(template)}
            onOrder={() => void orderReport()}
          />
        ) : (
          loading.state !== 'failed' && <Skeleton kind="cards" />
        )}
        {template && tab === 'zones' && <Zones record={record} template={template} />}
        {template && tab === 'objects' && <Objects record={record} template={template} />}
        {template && tab === 'reports' && <AnalyticsRows list={reports} onOpen={(report) => void openReport(report)} />}
      </PullToRefresh>
    </PageFrame>
  );
});

interface TemplateHeaderProps {
  template: Template;
  tab: TemplateTab;
  onTab: (tab: TemplateTab) => void;
  canOrder: boolean;
  /** Called to order a report. */
  onOrder: () => void;
}

/** The tabs of a template, the next step of its setup, and the button that orders a report. */
const TemplateHeader = observer(function TemplateHeader(props: TemplateHeaderProps) {
  const { template, tab, onTab, canOrder, onOrder } = props;
  return (
    <div className={styles.template}>
      <Segments<TemplateTab>
        label={template.name}
        options={(['zones', 'objects', 'reports'] as const).map((value) => ({
          value,
          label: catalogText(`controllers.analyticsTemplate.${value}`),
        }))}
        value={tab}
        onChange={onTab}
        id="analytics.tab"
      />
      {!canOrderReport(template) && <p className={styles.hint}>{catalogText(nextStep(template))}</p>}
      <Button
        icon="qci-analytics"
        label={catalogText('app.analyticsCreateReport')}
        isDisabled={!canOrder}
        onPress={onOrder}
        id="analytics.report.create"
      />
    </div>
  );
});

/** The tab with the next step of the setup, or with the reports. */
function nextTab(template: Template): TemplateTab {
  if (!template.zones.length) return 'zones';
  return canOrderReport(template) ? 'reports' : 'objects';
}

function nextStep({ zones, objects }: Template): string {
  if (!zones.length) return 'app.analyticsStepZonesHint';
  return objects.length ? 'app.analyticsStepBindingsHint' : 'app.analyticsStepObjectsHint';
}
