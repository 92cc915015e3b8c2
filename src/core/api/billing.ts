import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { JsonMap } from '../json/json';
import { entriesInOrder } from '../json/order';
import { readJsonPath } from '../json/read';
import { Turns } from '../turns';
import type { OldCabinetClient } from './oldCabinet';

export interface TariffRate {
  id: number;
  name: string;
  /** 0 for a free tariff. */
  price: number;
  /** How many days the cloud keeps the history. */
  history?: number;
}

/** The tariffs of the old cabinet, and the one that the account has. */
export class Billing {
  rates: readonly TariffRate[] = [];
  currentRate: TariffRate | undefined = undefined;
  /** Until when the tariff is paid, as the cloud formats it. */
  activeUntil = '';
  /** False until known. */
  hasPaidTariff = false;
  private readonly turns = new Turns();

  constructor(private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>) {
    makeAutoObservable<Billing, 'oldCabinet' | 'turns'>(this, {
      rates: observableRef,
      currentRate: observableRef,
      oldCabinet: false,
      turns: false,
    });
  }

  /** Rejects if the request fails; the known tariffs stay. */
  async load(): Promise<void> {
    const turn = this.turns.next();
    const path = 'v1/billing/get_billing_page_data';
    const answer = await this.oldCabinet.legacyRequest(path, { method: 'GET', version: 1, quiet: true });
    if (!turn.isOver) runInAction(() => this.applyAnswer(answer));
  }

  private applyAnswer(answer: JsonMap): void {
    const currentId = readJsonPath(['current_rate'], answer, 'integer');
    const rates = entriesInOrder(readJsonPath(['rates'], answer, 'map') ?? {}).filter(([id]) => /^\d+$/.test(id));
    this.rates = rates.map(([id, rate]) => ({
      id: Number(id),
      name: readJsonPath(['name'], rate, 'text') ?? '',
      price: readJsonPath(['price'], rate, 'integer') ?? 0,
      history: readJsonPath(['history'], rate, 'integer'),
    }));
    this.activeUntil = readJsonPath(['active_until'], answer, 'text') ?? '';
    this.currentRate = this.rates.find(({ id }) => id === currentId);
    if (this.currentRate) this.hasPaidTariff = this.currentRate.price !== 0;
  }
}
