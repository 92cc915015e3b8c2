import { makeAutoObservable, runInAction } from 'mobx';
import type { Foreground } from '../../../core/api/foreground';
import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import { logLine } from '../../../core/log/logLine';
import { type Turn, Turns } from '../../../core/turns';

const longest = 120;
const found = 2;

/** A controller looks for a new meter on its wired bus. It is asked each second whether it has found one. */
export class MeterSearch {
  state: 'idle' | 'searching' | 'found' | 'timeout' = 'idle';
  /** Where the meter is connected. */
  port: string | undefined = undefined;
  /** In seconds. */
  remaining = 0;
  private timer: ReturnType<typeof setInterval> | undefined = undefined;
  private readonly turns = new Turns();

  constructor(
    private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>,
    private readonly foreground: Pick<Foreground, 'isActive'>,
    private readonly systemId: number,
  ) {
    makeAutoObservable<MeterSearch, 'timer' | 'turns' | 'oldCabinet' | 'foreground' | 'systemId'>(this, {
      timer: false,
      turns: false,
      oldCabinet: false,
      foreground: false,
      systemId: false,
    });
  }

  /** Fails when the controller doesn't begin. */
  async begin(): Promise<void> {
    const turn = this.turns.next();
    await this.ask('add_counter', 'POST');
    if (turn.isOver) return;
    runInAction(() => {
      this.state = 'searching';
      this.port = undefined;
      this.remaining = longest;
    });
    clearInterval(this.timer);
    // Both rest while the app is away: it can't ask then.
    this.timer = setInterval(() => this.foreground.isActive && this.tick(turn), 1000);
  }

  stop(): void {
    this.turns.stop();
    this.end('idle');
  }

  close(): void {
    this.stop();
  }

  private tick(turn: Turn) {
    if (!this.remaining) return this.end('timeout');
    this.remaining--;
    this.ask('adding_counter_state', 'GET').then(
      (answer) => {
        if (turn.isOver || this.state !== 'searching' || answer.state !== found || answer.port == null) return;
        runInAction(() => (this.port = String(answer.port)));
        this.end('found');
      },
      (failure: unknown) => logLine(`Search for a meter goes on: ${failure}`),
    );
  }

  private end(state: MeterSearch['state']) {
    clearInterval(this.timer);
    this.state = state;
  }

  private ask(path: string, method: 'GET' | 'POST') {
    const params = { system_id: this.systemId };
    return this.oldCabinet.legacyRequest(`v1/task/${path}`, { params, method, version: 1, quiet: true });
  }
}
