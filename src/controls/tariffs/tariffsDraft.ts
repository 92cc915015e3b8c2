import { compareStructural, makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { JsonMap } from '../../core/json/json';
import { Loading } from '../../core/loading';
import { fromDisplayTime, toDisplayTime } from '../../core/texts/displayTime';
import type { CloudRequest } from '../kinds/kind';
import {
  readTariffs,
  readTypedTariff,
  type Tariff,
  tariffsProblem,
  type TypedTariff,
  toTypedTariff,
  writeTariffs,
} from './tariffs';

const twoWeeks = 14 * 86_400_000;
const hoursOf = (tariffs: readonly Tariff[]) => tariffs.map(({ start, end }) => [start, end]).join();
const seconds = (moment: Date) => Math.trunc(moment.getTime() / 1000);

interface SaveResult {
  /** The tariffs in the cloud. */
  tariffs: Tariff[];
  /** Whether their hours had changed, so that nothing was saved. */
  hasConflict: boolean;
}

/** The unsaved edits of a meter's tariffs, and the cost of a period. */
export class TariffsDraft {
  readonly response: Loading<JsonMap>;
  rows: readonly TypedTariff[] = [];
  isSaving = false;
  isCalculating = false;
  /** The text key of the last result. */
  message: string | undefined = undefined;
  cost: string | undefined = undefined;
  from: Date;
  to: Date;
  private savedTariffs: readonly Tariff[] = [];
  /** The rows of `savedTariffs` without the user's edits. */
  private savedRows: readonly TypedTariff[] = [];
  private nextKey = 0;

  /** @param earlierSave a save from a page that was left; the tariffs load once it has ended */
  constructor(
    private readonly meter: number,
    private readonly request: CloudRequest,
    earlierSave?: Promise<void>,
  ) {
    this.response = new Loading(async () => {
      await earlierSave;
      const answer = await request(this.path, 'GET');
      if (typeof (answer.name ?? '') !== 'string') throw new TypeError('The name of the tariffs is not a text');
      return answer;
    });
    this.to = fromDisplayTime({ ...toDisplayTime(new Date()), hour: 0, minute: 0, second: 0 });
    this.from = new Date(this.to.getTime() - twoWeeks);
    makeAutoObservable<TariffsDraft, 'meter' | 'request' | 'savedTariffs' | 'savedRows' | 'nextKey'>(this, {
      rows: observableRef,
      from: observableRef,
      to: observableRef,
      meter: false,
      request: false,
      savedTariffs: false,
      savedRows: false,
      nextKey: false,
    });
  }

  get isBusy(): boolean {
    return this.isSaving || this.isCalculating;
  }

  get isChanged(): boolean {
    const parsed = (rows: readonly TypedTariff[]) => rows.map((row) => [row.key, readTypedTariff(row)]);
    return !compareStructural(parsed(this.rows), parsed(this.savedRows));
  }

  /** Whether there are changes that aren't being saved. */
  get isUnsaved(): boolean {
    return this.isChanged && !this.isSaving;
  }

  open(): void {
    void this.load();
  }

  close(): void {
    this.response.close();
  }

  async load(): Promise<void> {
    this.message = this.cost = undefined;
    await this.response.load();
    runInAction(() => {
      const { state, value } = this.response;
      if (state === 'failed') this.message = 'Tariffs load failed';
      if (state !== 'loaded' || !value) return;
      this.savedTariffs = readTariffs(value.tariffs);
      this.reset();
    });
  }

  reset(): void {
    this.rows = this.savedRows = this.savedTariffs.map((tariff) => toTypedTariff(tariff, this.nextKey++));
    this.message = this.cost = undefined;
  }

  add(name: string): void {
    this.edit([...this.rows, toTypedTariff({ name, price: 0, start: 0, end: 0 }, this.nextKey++)]);
  }

  remove(key: number): void {
    this.edit(this.rows.filter((row) => row.key !== key));
  }

  change(key: number, changes: Partial<TypedTariff>): void {
    this.edit(this.rows.map((row) => (row.key === key ? { ...row, ...changes } : row)));
  }

  setPeriod(end: 'from' | 'to', moment: Date): void {
    this[end] = moment;
    this.cost = undefined;
  }

  async save(): Promise<void> {
    this.message = tariffsProblem(this.rows.map(readTypedTariff));
    if (this.message) return;
    this.isSaving = true;
    const result = await this.sendRows().catch(() => undefined);
    runInAction(() => {
      this.isSaving = false;
      if (result) this.endSave(result);
      else this.message = 'Tariffs save failed';
    });
  }

  /** Merges the rows into the cloud's tariffs, unless their hours have changed. */
  private async sendRows(): Promise<SaveResult> {
    // The cloud accepts only the whole list, which others may have changed.
    const current = await this.request(this.path, 'GET');
    const currentTariffs = readTariffs(current.tariffs);
    const typedTariffs = this.rows.map(readTypedTariff);
    const areHoursSame = hoursOf(currentTariffs) === hoursOf(this.savedTariffs);
    // An earlier save may have succeeded although its answer was lost.
    const isSavedAlready = hoursOf(currentTariffs) === hoursOf(typedTariffs);
    if (!areHoursSame && !isSavedAlready) return { tariffs: currentTariffs, hasConflict: true };
    const tariffs = areHoursSame ? this.merge(currentTariffs) : typedTariffs;
    const params = { object_id: this.meter, name: current.name ?? null, tariffs: writeTariffs(tariffs) };
    await this.request('devices/tariffs', 'POST', params);
    return { tariffs, hasConflict: false };
  }

  private endSave({ tariffs, hasConflict }: SaveResult): void {
    this.savedTariffs = tariffs;
    // After a conflict, the next save sends all rows, since none belongs to the new hours.
    this.savedRows = hasConflict ? [] : tariffs.map((tariff, at) => toTypedTariff(tariff, this.rows[at]!.key));
    if (!hasConflict) this.rows = this.savedRows;
    this.message = hasConflict ? 'tariffs.moved' : 'Tariffs saved';
  }

  /** Uses the saved tariffs; if there are unsaved edits, the user has agreed to that. */
  async calculate(): Promise<void> {
    const tariffs = this.isChanged ? this.savedTariffs : this.rows.map(readTypedTariff);
    this.message = tariffsProblem(tariffs) ?? (this.from < this.to ? undefined : 'Tariffs period invalid');
    if (this.message) return;
    this.cost = undefined;
    const period = { raraz: seconds(this.from), end: seconds(this.to) };
    const params = { object_id: this.meter, tariffs: writeTariffs(tariffs), ...period };
    this.isCalculating = true;
    const answer = await this.request('devices/tariffs_calculator', 'POST', params).catch(() => undefined);
    runInAction(() => {
      this.isCalculating = false;
      if (answer) this.cost = JSON.stringify(answer, undefined, 2);
      else this.message = 'Tariffs calculation failed';
    });
  }

  private get path(): string {
    return `devices/${this.meter}/meter_tariffs`;
  }

  private edit(rows: readonly TypedTariff[]): void {
    this.rows = rows;
    this.cost = undefined;
  }

  /** Three-way merge of the user's edits with the tariffs in the cloud. */
  private merge(currentTariffs: readonly Tariff[]): Tariff[] {
    return this.rows.map((row) => {
      const tariff = readTypedTariff(row);
      const at = this.savedRows.findIndex(({ key }) => key === row.key);
      if (at < 0) return tariff;
      const [savedRow, current] = [this.savedRows[at]!, currentTariffs[at]!];
      const pick = <K extends keyof Tariff>(name: K) => (row[name] === savedRow[name] ? current : tariff)[name];
      return { name: pick('name'), price: pick('price'), start: pick('start'), end: pick('end') };
    });
  }
}
