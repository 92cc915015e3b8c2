import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Commands } from '../../../core/api/commands';
import { RightsFailure, ServerFailure } from '../../../core/api/errors';
import type { JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import type { ObjectHolder } from '../../../core/objects/objectHolder';

/** A price for 1 kWh, and the minutes of the day between which it holds. */
export interface TariffZone {
  price?: number;
  start?: number;
  end?: number;
}

export const mostZones = 3;

/** The tariff zones of a meter while they are edited. Their number is a setting of its own. */
export class TariffZones {
  isSaving = false;
  private zones: readonly TariffZone[];

  constructor(
    private readonly meter: ObjectHolder,
    private readonly commands: Pick<Commands, 'sendCommand'>,
  ) {
    this.zones = Array.from({ length: mostZones }, (_, at) => readZone(meter.record.json, at + 1));
    makeAutoObservable<TariffZones, 'zones' | 'meter' | 'commands'>(this, {
      zones: observableRef,
      meter: false,
      commands: false,
    });
  }

  get shown(): readonly TariffZone[] {
    return this.zones.slice(0, readJsonPath(['lk_settings', 'amount_tariffs'], this.meter.record.json, 'integer') ?? 0);
  }

  get canSave(): boolean {
    const isSet = ({ price, start, end }: TariffZone) => [price, start, end].every((part) => part !== undefined);
    return this.shown.length > 0 && this.shown.every(isSet);
  }

  change(at: number, changes: TariffZone): void {
    this.zones = this.zones.with(at, { ...this.zones[at], ...changes });
  }

  async save(): Promise<void> {
    const tariffs = this.shown.map(({ price, start, end }, at): JsonMap => ({
      number: at + 1,
      raraz: start!,
      price: price!,
      end: end!,
    }));
    this.isSaving = true;
    try {
      await this.commands.sendCommand(this.meter.record, 'set_counter', { tariffs });
      for (const { number, ...zone } of tariffs) this.meter.setValue(`lk_settings.tariff_${String(number)}`, zone);
    } finally {
      runInAction(() => (this.isSaving = false));
    }
  }
}

/** The cloud refuses only zones that don't last the whole day together. */
export const isGap = (failure: unknown) => failure instanceof ServerFailure && !(failure instanceof RightsFailure);

function readZone(json: JsonMap, number: number): TariffZone {
  const place = ['lk_settings', `tariff_${number}`];
  return {
    price: readJsonPath([...place, 'price'], json, 'number'),
    start: readJsonPath([...place, 'raraz'], json, 'integer'),
    end: readJsonPath([...place, 'end'], json, 'integer'),
  };
}
