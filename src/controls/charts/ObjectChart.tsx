import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { CloudObject } from '../../core/objects/cloudObject';
import { useHub } from '../../ui/appContext';
import { ObjectCharts } from './objectCharts';
import { PeriodChart } from './PeriodChart';

/** How an object behaves, live or over a time. */
export const ObjectChart = observer(function ObjectChart({ object }: { object: CloudObject }) {
  const hub = useHub();
  const [charts] = useState(() => new ObjectCharts(hub.charts, object));
  return <PeriodChart {...charts.props} read={() => charts.props} />;
});
