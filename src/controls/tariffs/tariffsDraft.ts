import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Json, JsonMap } from '../../core/json/json';
import { Loading } from '../../core/loading';
import { fromDisplayTime, toDisplayTime } from '../../core/texts/displayTime';
import type { CloudRequest } from '../kinds/kind';
import { readTariffs, readTyped, type Tariff, tariffsProblem, type TypedTariff, typed, writeTariffs } from './tariffs';

const twoWeeks = 14 * 86_400_000;
const seconds = (moment: Date) => Math.trunc(moment.getTime() / 1000);

/** The tariffs of a meter while they are edited, and what a period costs with them. */
export class TariffsDraft {
  readonly answer: Loading<JsonMap>;
  rows: readonly TypedTariff[] = [];
  isChanged = false;
  isBusy = false;
  /** The page has gone. */
  isClosed = false;
  /** The key of the text that tells how the last step ended. */
  message: string | undefined = undefined;
  cost: string | undefined = undefined;
  from: Date;
  to: Date;
  private saved: readonly Tariff[] = [];
  private name: Json = null;
  private count = 0;

  constructor(
    private readonly meter: number,
    private readonly request: CloudRequest,
  ) {
    this.answer = new Loading(() => request(`devices/${meter}/meter_tariffs`, 'GET'));
    this.to = fromDisplayTime({ ...toDisplayTime(new Date()), hour: 0, minute: 0, second: 0 });
    this.from = new Date(this.to.getTime() - twoWeeks);
    makeAutoObservable<TariffsDraft, 'meter' | 'request' | 'saved' | 'name' | 'count'>(this, {
      rows: observableRef,
      from: observableRef,
      to: observableRef,
      meter: false,
      request: false,
      saved: false,
      name: false,
      count: false,
    });
  }

  open(): void {
    void this.load();
  }

  close(): void {
    this.isClosed = true;
    this.answer.close();
  }

  async load(): Promise<void> {
    this.message = this.cost = undefined;
    await this.answer.load();
    runInAction(() => {
      const { state, value } = this.answer;
      if (state === 'failed') this.message = 'Tariffs load failed';
      if (state !== 'loaded' || !value) return;
      this.saved = readTariffs(value.tariffs);
      this.name = value.name ?? null;
      this.reset();
    });
  }

  /** Back to what is saved. */
  reset(): void {
    this.rows = this.saved.map((tariff) => typed(tariff, this.count++));
    this.isChanged = false;
    this.message = this.cost = undefined;
  }

  add(name: string): void {
    this.edit([...this.rows, typed({ name, price: 0, start: 0, end: 0 }, this.count++)]);
  }

  remove(key: number): void {
    this.edit(this.rows.filter((row) => row.key !== key));
  }

  change(key: number, changes: Partial<TypedTariff>): void {
    this.edit(this.rows.map((row) => (row.key === key ? { ...row, ...changes } : row)));
  }

  setPeriod(end: 'from' | 'to', moment: Date): void {
    this[end] = moment;
  }

  async save(): Promise<void> {
    const tariffs = this.rows.map(readTyped);
    this.message = tariffsProblem(tariffs);
    if (this.message) return;
    const params = { object_id: this.meter, name: this.name, tariffs: writeTariffs(tariffs) };
    await this.send('devices/tariffs', params, 'Tariffs save failed', () => {
      this.saved = tariffs;
      this.isChanged = false;
      this.message = 'Tariffs saved';
    });
  }

  /** Works with what is saved; the user has been asked when there are other rows. */
  async calculate(): Promise<void> {
    const tariffs = this.isChanged ? this.saved : this.rows.map(readTyped);
    this.message = tariffsProblem(tariffs) ?? (this.from < this.to ? undefined : 'Tariffs period invalid');
    if (this.message) return;
    this.cost = undefined;
    const period = { raraz: seconds(this.from), end: seconds(this.to) };
    const params = { object_id: this.meter, tariffs: writeTariffs(tariffs), ...period };
    await this.send('devices/tariffs_calculator', params, 'Tariffs calculation failed', (answer) => {
      this.cost = JSON.stringify(answer, undefined, 2);
    });
  }

  private edit(rows: readonly TypedTariff[]): void {
    this.rows = rows;
    this.isChanged = true;
    this.cost = undefined;
  }

  private async send(path: string, params: JsonMap, failed: string, take: (answer: JsonMap) => void): Promise<void> {
    this.isBusy = true;
    const answer = await this.request(path, 'POST', params).catch(() => undefined);
    runInAction(() => {
      this.isBusy = false;
      if (answer) take(answer);
      else this.message = failed;
    });
  }
}
