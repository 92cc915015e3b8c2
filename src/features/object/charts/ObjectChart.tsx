import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { PeriodChart } from '../../../controls/charts/PeriodChart';
import type { ChartLines } from '../../../core/charts/chart';
import { sensorLines } from '../../../core/charts/sensorLines';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { translate } from '../../../core/texts/translate';
import { useHub } from '../../../ui/appContext';
import { EmptyState } from '../../../ui/states/EmptyState';
import { Skeleton } from '../../../ui/states/Skeleton';
import { ObjectCharts } from './objectCharts';

/** The chart of an object, or of the sensors that a programme watches. */
export const ObjectChart = observer(function ObjectChart({ object }: { object: CloudObject }) {
  const lines = sensorLines(object);
  if (!lines) return <Chart object={object} />;
  // The settings list the watched sensors, which load after them.
  if (!object.areSettingsLoaded || lines.isLoading) return <Skeleton kind="settings" rows={2} />;
  if (!lines.graph.order.length) return <EmptyState icon="ChartLine" title={translate('No data')} />;
  const ids = Array.from(lines.sources.values(), (source) => source.object.id);
  return <Chart key={ids.join()} object={object} lines={lines} />;
});

const Chart = observer(function Chart({ object, lines }: { object: CloudObject; lines?: ChartLines }) {
  const hub = useHub();
  const [charts] = useState(() => new ObjectCharts(hub.charts, object, lines));
  return <PeriodChart {...charts.props} readProps={() => charts.props} />;
});
