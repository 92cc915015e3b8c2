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
  private readonly past: PeriodHistory;
  private readonly live: LiveHistory | undefined;
  private shown: LiveHistory | PeriodHistory;

  /** @param lines the lines of other objects, which have no live chart */
  constructor(charts: Charts, object: CloudObject, lines?: ChartLines) {
    this.past = periodChart(charts, object, lines);
    this.live = lines ? undefined : liveChart(charts, object);
    this.shown = this.live ?? this.past;
    makeAutoObservable<ObjectCharts, 'options' | 'past' | 'live' | 'shown'>(
      this,
      { options: false, past: false, live: false, shown: observableRef },
      { autoBind: true },
    );
  }

  get props(): PeriodChartProps {
    const { shown: chart, options, live } = this;
    return { chart, options, onPeriod: this.showPeriod, onLive: live && this.showLive };
  }

  private showLive() {
    this.shown = this.live!;
  }

  /** A period chart that is already shown changes its period by itself. */
  private showPeriod(period: ChartPeriod) {
    if (this.shown === this.past) return;
    this.past.setPeriod(period);
    void this.past.load();
    this.shown = this.past;
  }
}
