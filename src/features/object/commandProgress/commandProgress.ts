import { makeAutoObservable, observableRef, reaction } from 'mobx';
import type { Foreground } from '../../../core/api/foreground';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { commandFailureText } from '../../../core/objects/commandResults';

export interface Stage {
  title: string;
  text?: string;
  percent?: number;
}

export interface Outcome {
  isDone: boolean;
  text: string;
}

/** A command accepted by the cloud, with messages for its success and failure. */
export interface SentCommand {
  id: string;
  doneText: string;
  /** A function gets the controller's error code, if there is one. */
  failureText: string | ((code?: number) => string);
}

export interface CommandTask {
  /** Shown until `stage` returns something. */
  title: string;
  /** The controller that carries the command out. */
  object?: CloudObject;
  /** An outcome instead of a command ends the progress at once, as does an error. */
  send: () => Promise<SentCommand | Outcome>;
  /** The current stage. Observable. */
  stage?: () => Stage | undefined;
  /** Whether the command is running. After that, no result can arrive any more. Observable. */
  isRunning?: () => boolean;
  /** Whether a command with a missed result has failed. If not, no message is shown. */
  hasFailed?: () => boolean;
  /** For a command that the object doesn't track: the timeout in milliseconds from when the cloud accepted it. */
  timeout?: number;
  /** Called at the end, even if the view is gone. */
  onEnd?: () => void;
}

const doneCode = 0;
/** Accepted, with nothing to check. */
const acceptedCode = 0x40002;
/** An end without a message, such as when the view is gone or the result is unknown. */
export const silentOutcome: Outcome = { isDone: true, text: '' };
const commandKey = (id: string) => `command:${id}`;

/** Sends one command to a controller and follows it to its end. */
export class CommandProgress {
  outcome: Outcome | undefined = undefined;
  private command: SentCommand | undefined;
  private wasRunning = false;
  private isViewClosed = false;
  /** The result codes that have arrived, by command. One can arrive before the response to its command. */
  private readonly results = new Map<string, number>();
  private readonly cleanups: (() => void)[] = [];

  constructor(
    private readonly task: CommandTask,
    private readonly foreground: Foreground,
  ) {
    makeAutoObservable<
      CommandProgress,
      'task' | 'foreground' | 'command' | 'wasRunning' | 'isViewClosed' | 'isTracked' | 'results' | 'cleanups'
    >(this, {
      outcome: observableRef,
      task: false,
      foreground: false,
      command: false,
      wasRunning: false,
      isViewClosed: false,
      isTracked: false,
      results: false,
      cleanups: false,
    });
  }

  get stage(): Stage {
    return this.task.stage?.() ?? { title: this.task.title };
  }

  open(): void {
    const { object, isRunning } = this.task;
    const stop = object?.finished.listen(({ key, code }) => {
      this.results.set(key, code);
      this.endIfFinished();
    });
    if (stop) this.cleanups.push(stop);
    if (isRunning) this.cleanups.push(reaction(isRunning, (isOn) => this.watch(isOn), { fireImmediately: true }));
    void this.send();
  }

  /** The text of a failure, unless the object reports it. */
  get failure(): string | undefined {
    return this.outcome?.isDone === false && !this.isTracked ? this.outcome.text : undefined;
  }

  /** Continues without its view if nothing else would report a failure. */
  close(): void {
    this.isViewClosed = true;
    if (this.isTracked) this.end(silentOutcome);
  }

  /** Whether the object waits for the result and reports a failure. */
  private get isTracked(): boolean {
    return this.command !== undefined && this.task.timeout === undefined;
  }

  private async send(): Promise<void> {
    const { send, timeout, isRunning } = this.task;
    const { foreground } = this;
    const { absences } = foreground;
    try {
      const sent = await send();
      if (this.outcome) return;
      if (!('id' in sent)) return this.end(sent);
      this.command = sent;
      if (this.isViewClosed && this.isTracked) return this.end(silentOutcome);
    } catch (error) {
      return this.end({ isDone: false, text: commandFailureText(error) });
    }
    this.endIfFinished();
    if (this.outcome) return;
    if (timeout !== undefined) {
      const isSilent = () => this.isViewClosed || foreground.absences !== absences;
      this.cleanups.push(foreground.limit(timeout, () => (isSilent() ? this.end(silentOutcome) : this.fail())));
    }
    if (isRunning) this.watch(isRunning());
  }

  private watch(isRunning: boolean): void {
    if (isRunning) this.wasRunning = true;
    // The same event may carry the result, right after this change.
    else if (this.wasRunning && this.command) queueMicrotask(() => this.task.isRunning!() || this.endWithoutResult());
  }

  private endIfFinished(): void {
    const code = this.command && this.results.get(commandKey(this.command.id));
    if (code === doneCode || code === acceptedCode) this.end({ isDone: true, text: this.command!.doneText });
    else if (code !== undefined) this.fail(code);
  }

  private endWithoutResult(): void {
    if (this.task.hasFailed?.() ?? true) this.fail();
    else this.end(silentOutcome);
  }

  private fail(code?: number): void {
    const { failureText } = this.command!;
    this.end({ isDone: false, text: typeof failureText === 'string' ? failureText : failureText(code) });
  }

  private end(outcome: Outcome): void {
    if (this.outcome) return;
    this.outcome = outcome;
    for (const end of this.cleanups.splice(0)) end();
    this.task.onEnd?.();
  }
}
