import { compareStructural, makeAutoObservable, observableRef, runInAction } from 'mobx';
import { RightsFailure, ServerFailure } from '../../../core/api/errors';
import type { Commands } from '../../../core/api/old/commands';
import type { JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';

/** The price of 1 kWh between two times of day, given in minutes since midnight. */
export interface TariffZone {
  price?: number;
  start?: number;
  end?: number;
}

export const zoneNumbers = [1, 2, 3] as const;

/** The tariff zones of a meter while they are edited. The number of zones is a separate setting. */
export class TariffZones {
  isSaving = false;
  /** The unsaved edits alone: the remaining values follow changes from other phones. */
  private unsavedChanges: readonly TariffZone[] = zoneNumbers.map(() => ({}));

  constructor(
    private readonly meter: ObjectHolder,
    private readonly commands: Pick<Commands, 'sendCommand'>,
  ) {
    makeAutoObservable<TariffZones, 'unsavedChanges' | 'meter' | 'commands'>(this, {
      unsavedChanges: observableRef,
      meter: false,
      commands: false,
    });
  }

  get editedZones(): readonly TariffZone[] {
    return this.storedZones.map((zone, at) => ({ ...zone, ...this.unsavedChanges[at] }));
  }

  /** Whether there are changes that are neither saved nor being saved. */
  get isUnsaved(): boolean {
    return !this.isSaving && !compareStructural(this.editedZones, this.storedZones);
  }

  get canSave(): boolean {
    const isSet = ({ price, start, end }: TariffZone) => [price, start, end].every((part) => part !== undefined);
    return this.editedZones.length > 0 && this.editedZones.every(isSet);
  }

  change(index: number, changes: TariffZone): void {
    this.unsavedChanges = this.unsavedChanges.with(index, { ...this.unsavedChanges[index], ...changes });
  }

  async save(): Promise<void> {
    this.isSaving = true;
    try {
      // Fetches changes from other phones. A failure can be ignored: without a connection, the command fails too.
      await this.meter.reload().catch(() => {});
      const tariffs = this.editedZones.map(({ price, start, end }, at): JsonMap => ({
        number: at + 1,
        raraz: start!,
        price: price!,
        end: end!,
      }));
      await this.commands.sendCommand(this.meter.record, 'set_counter', { tariffs });
      // Only changed values override stale copies, so that changes from other phones still come through.
      for (const { number, ...zone } of tariffs)
        for (const [part, value] of Object.entries(zone)) {
          const path = `lk_settings.tariff_${String(number)}.${part}`;
          if (value !== this.meter.valueAt(path)) this.meter.setValue(path, value);
        }
    } finally {
      runInAction(() => (this.isSaving = false));
    }
  }

  private get storedZones(): readonly TariffZone[] {
    const { json } = this.meter.record;
    const count = readJsonPath(['lk_settings', 'amount_tariffs'], json, 'integer') ?? 0;
    return zoneNumbers.slice(0, count).map((number) => readZone(json, number));
  }
}

/** Whether the zones leave a gap in the day, which is the cloud's only reason to refuse them. */
export const isGap = (failure: unknown) => failure instanceof ServerFailure && !(failure instanceof RightsFailure);

function readZone(json: JsonMap, number: number): TariffZone {
  const path = ['lk_settings', `tariff_${number}`];
  return {
    price: readJsonPath([...path, 'price'], json, 'number'),
    start: readJsonPath([...path, 'raraz'], json, 'integer'),
    end: readJsonPath([...path, 'end'], json, 'integer'),
  };
}
