import { makeAutoObservable } from 'mobx';
import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import { fetchExpenses } from '../../../core/charts/old/fetchExpenses';
import { Loading } from '../../../core/loading';
import { logLine } from '../../../core/log/logLine';
import { intervalPresets } from '../../../core/model/old/choices';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';

const oneHour = 1;

/** The consumption of a meter in a period up to now, and its cost. */
export class MeterCosts {
  /** The index of the period in `intervalPresets`. */
  scale: number;
  readonly expenses: Loading<{ used?: number; cost?: number }>;

  constructor(
    private readonly meter: ObjectHolder,
    private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest' | 'setMobileConfig'>,
  ) {
    const { scale = 0 } = meter.record;
    this.scale = intervalPresets[scale] ? scale : oneHour;
    this.expenses = new Loading(() => {
      const { duration } = intervalPresets[this.scale]!;
      return fetchExpenses(oldCabinet, meter.id, Math.round(duration / 60_000));
    });
    makeAutoObservable<MeterCosts, 'meter' | 'oldCabinet'>(this, { meter: false, oldCabinet: false });
  }

  open(): void {
    void this.expenses.load();
  }

  close(): void {
    this.expenses.close();
  }

  /** Changes the period, which the cloud stores with the meter. */
  setPeriod(scale: number): void {
    this.scale = scale;
    const { meter, oldCabinet } = this;
    meter.setValue('mobile_config.scale', scale);
    oldCabinet
      .setMobileConfig(meter.id, { scale })
      .catch((failure: unknown) => logLine(`Period of costs not remembered: ${failure}`));
    void this.expenses.load();
  }
}
