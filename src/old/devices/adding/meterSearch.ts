import { makeAutoObservable, runInAction } from 'mobx';
import { rethrowAsDoubt } from '../../../core/api/errors';
import type { Foreground } from '../../../core/api/foreground';
import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import { logLine } from '../../../core/log/logLine';
import { type Turn, Turns } from '../../../core/turns';

const searchSeconds = 120;
const foundState = 2;

/** A controller's search for a new meter on its wired bus. The cloud is polled for the result every second. */
export class MeterSearch {
  state: 'idle' | 'searching' | 'found' | 'timeout' = 'idle';
  /** The port that the meter was found on. */
  port: string | undefined = undefined;
  /** The time left, in seconds. */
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

  /** Rejects if the search can't be started. */
  async start(): Promise<void> {
    const turn = this.turns.next();
    await this.request('add_counter', 'POST').catch(rethrowAsDoubt);
    if (turn.isOver) return;
    runInAction(() => {
      this.state = 'searching';
      this.port = undefined;
      this.remaining = searchSeconds;
    });
    clearInterval(this.timer);
    // Countdown and polling pause in the background, where the app can't send requests.
    this.timer = setInterval(() => this.foreground.isActive && this.tick(turn), 1000);
  }

  stop(): void {
    this.turns.stop();
    this.finish('idle');
  }

  close(): void {
    this.stop();
  }

  private tick(turn: Turn) {
    if (!this.remaining) return this.finish('timeout');
    this.remaining--;
    this.request('adding_counter_state', 'GET').then(
      (answer) => {
        // The answer can come late, after the time is up.
        if (turn.isOver || answer.state !== foundState || answer.port == null) return;
        runInAction(() => (this.port = String(answer.port)));
        this.finish('found');
      },
      (failure: unknown) => logLine(`Search for a meter goes on: ${failure}`),
    );
  }

  private finish(state: MeterSearch['state']) {
    clearInterval(this.timer);
    this.state = state;
  }

  private request(path: string, method: 'GET' | 'POST') {
    const params = { system_id: this.systemId };
    return this.oldCabinet.legacyRequest(`v1/task/${path}`, { params, method, version: 1, quiet: true });
  }
}
