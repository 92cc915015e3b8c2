import { makeAutoObservable, observableRef } from 'mobx';
import { ChartOptions } from '../../../controls/charts/chartOptions';
import type { PeriodChartProps } from '../../../controls/charts/PeriodChart';
import type { ChartLines } from '../../../core/charts/chart';
import type { Charts } from '../../../core/charts/charts';
import { liveChart, type LiveHistory } from '../../../core/charts/liveHistory';
import { periodChart, type ChartPeriod, type PeriodHistory } from '../../../core/charts/periodHistory';
import type { CloudObject } from '../../../core/objects/cloudObject';

/** The charts of one object: live at first, then over a chosen period. */
export class ObjectCharts {
  private readonly options = new ChartOptions();
  private readonly periodHistory: PeriodHistory;
  private readonly liveHistory: LiveHistory | undefined;
  private shownChart: LiveHistory | PeriodHistory;

  /** @param lines the lines of other objects, which have no live chart */
  constructor(charts: Charts, object: CloudObject, lines?: ChartLines) {
    this.periodHistory = periodChart(charts, object, lines);
    this.liveHistory = lines ? undefined : liveChart(charts, object);
    this.shownChart = this.liveHistory ?? this.periodHistory;
    makeAutoObservable<ObjectCharts, 'options' | 'periodHistory' | 'liveHistory' | 'shownChart'>(
      this,
      { options: false, periodHistory: false, liveHistory: false, shownChart: observableRef },
      { autoBind: true },
    );
  }

  get props(): PeriodChartProps {
    const { shownChart: chart, options, liveHistory } = this;
    return { chart, options, onPeriod: this.showPeriod, onLive: liveHistory && this.showLive };
  }

  private showLive() {
    this.shownChart = this.liveHistory!;
  }

  /** A period chart that is already shown changes its period by itself. */
  private showPeriod(period: ChartPeriod) {
    if (this.shownChart === this.periodHistory) return;
    this.periodHistory.setPeriod(period);
    void this.periodHistory.load();
    this.shownChart = this.periodHistory;
  }
}
