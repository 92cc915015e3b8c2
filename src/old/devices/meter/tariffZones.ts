import { compareStructural, makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Commands } from '../../../core/api/commands';
import { RightsFailure, ServerFailure } from '../../../core/api/errors';
import type { JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import type { ObjectHolder } from '../../../core/objects/objectHolder';

/** The price of 1 kWh between two times of day, given in minutes since midnight. */
export interface TariffZone {
  price?: number;
  start?: number;
  end?: number;
}

export const mostZones = 3;

/** The tariff zones of a meter while they are edited. The number of zones is a separate setting. */
export class TariffZones {
  isSaving = false;
  /** The unsaved edits alone: the remaining values follow changes from other phones. */
  private changes: readonly TariffZone[] = Array.from({ length: mostZones }, () => ({}));

  constructor(
    private readonly meter: ObjectHolder,
    private readonly commands: Pick<Commands, 'sendCommand'>,
  ) {
    makeAutoObservable<TariffZones, 'changes' | 'meter' | 'commands'>(this, {
      changes: observableRef,
      meter: false,
      commands: false,
    });
  }

  get shown(): readonly TariffZone[] {
    return this.stored.map((zone, at) => ({ ...zone, ...this.changes[at] }));
  }

  /** Whether there are changes that are neither saved nor being saved. */
  get isUnsaved(): boolean {
    return !this.isSaving && !compareStructural(this.shown, this.stored);
  }

  get canSave(): boolean {
    const isSet = ({ price, start, end }: TariffZone) => [price, start, end].every((part) => part !== undefined);
    return this.shown.length > 0 && this.shown.every(isSet);
  }

  change(at: number, changes: TariffZone): void {
    this.changes = this.changes.with(at, { ...this.changes[at], ...changes });
  }

  async save(): Promise<void> {
    this.isSaving = true;
    try {
      // Fetches changes from other phones. A failure can be ignored: without a connection, the command fails too.
      await this.meter.reload().catch(() => {});
      const tariffs = this.shown.map(({ price, start, end }, at): JsonMap => ({
        number: at + 1,
        raraz: start!,
        price: price!,
        end: end!,
      }));
      await this.commands.sendCommand(this.meter.record, 'set_counter', { tariffs });
      // Only changed values override stale copies, so that changes from other phones still come through.
      for (const { number, ...zone } of tariffs)
        for (const [part, value] of Object.entries(zone)) {
          const place = `lk_settings.tariff_${String(number)}.${part}`;
          if (value !== this.meter.valueAt(place)) this.meter.setValue(place, value);
        }
    } finally {
      runInAction(() => (this.isSaving = false));
    }
  }

  private get stored(): readonly TariffZone[] {
    const { json } = this.meter.record;
    const count = readJsonPath(['lk_settings', 'amount_tariffs'], json, 'integer') ?? 0;
    return this.changes.slice(0, count).map((_, at) => readZone(json, at + 1));
  }
}

/** Whether the zones leave a gap in the day, which is the cloud's only reason to refuse them. */
export const isGap = (failure: unknown) => failure instanceof ServerFailure && !(failure instanceof RightsFailure);

function readZone(json: JsonMap, number: number): TariffZone {
  const place = ['lk_settings', `tariff_${number}`];
  return {
    price: readJsonPath([...place, 'price'], json, 'number'),
    start: readJsonPath([...place, 'raraz'], json, 'integer'),
    end: readJsonPath([...place, 'end'], json, 'integer'),
  };
}
