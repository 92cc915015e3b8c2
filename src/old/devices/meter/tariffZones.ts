import { compareStructural, makeAutoObservable, observableRef, runInAction } from 'mobx';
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
  /** Only what the user has changed: other phones may change the rest meanwhile. */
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

  /** Nothing has taken the changes yet. */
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
      // The newest of the rest. Without a connection the command fails, too.
      await this.meter.reload().catch(() => {});
      const tariffs = this.shown.map(({ price, start, end }, at): JsonMap => ({
        number: at + 1,
        raraz: start!,
        price: price!,
        end: end!,
      }));
      await this.commands.sendCommand(this.meter.record, 'set_counter', { tariffs });
      // Only what is new is held against older copies: what other phones change of the rest has to come.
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
