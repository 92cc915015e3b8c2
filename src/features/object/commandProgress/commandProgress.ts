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

/** A command that the cloud has taken, with what its end will mean to the user. */
export interface SentCommand {
  id: string;
  done: string;
  /** A function is given the code of the refusal, if there was one. */
  failed: string | ((code?: number) => string);
}

export interface CommandCourse {
  /** What stands there until `stage` tells more. */
  title: string;
  /** The controller that carries the command out. */
  object?: CloudObject;
  /** An outcome in place of a command ends the course at once; so does a failure, by its own text. */
  send: () => Promise<SentCommand | Outcome>;
  /** How far it is. Observed. */
  stage?: () => Stage | undefined;
  /** Once it was true and no longer is, nothing more can come of the command. Observed. */
  isRunning?: () => boolean;
  /** Asked when that came unheard, since the app was away: then nobody needs a word, unless this is true. */
  hasFailed?: () => boolean;
  /** The longest wait in milliseconds, from when the cloud has taken the command; for one that no object follows. */
  limit?: number;
  /** Called at the end, whoever still looks. */
  onEnd?: () => void;
}

const done = 0;
/** The controller has nothing to check. */
const taken = 0x40002;
/** For whoever wasn't there: the object that has sent a command tells of its refusal. */
const unseen: Outcome = { isDone: true, text: '' };
const commandKey = (id: string) => `command:${id}`;

/** Sends one command to a controller and follows it to its end. */
export class CommandProgress {
  outcome: Outcome | undefined = undefined;
  private command: SentCommand | undefined;
  private wasRunning = false;
  private isLeft = false;
  /** Results can overtake the answer that names the command. */
  private readonly early = new Map<string, number>();
  private readonly endings: (() => void)[] = [];

  constructor(
    private readonly course: CommandCourse,
    private readonly foreground: Foreground,
  ) {
    makeAutoObservable<
      CommandProgress,
      'course' | 'foreground' | 'command' | 'wasRunning' | 'isLeft' | 'isFollowed' | 'early' | 'endings'
    >(this, {
      outcome: observableRef,
      course: false,
      foreground: false,
      command: false,
      wasRunning: false,
      isLeft: false,
      isFollowed: false,
      early: false,
      endings: false,
    });
  }

  get stage(): Stage {
    return this.course.stage?.() ?? { title: this.course.title };
  }

  open(): void {
    const { object, isRunning } = this.course;
    const stop = object?.finished.listen(({ key, code }) => {
      if (!this.command) this.early.set(key, code);
      else if (key === commandKey(this.command.id)) this.takeResult(code);
    });
    if (stop) this.endings.push(stop);
    if (isRunning) this.endings.push(reaction(isRunning, (isOn) => this.watch(isOn), { fireImmediately: true }));
    void this.send();
  }

  /** Why it has failed, unless the object tells that. */
  get failure(): string | undefined {
    return this.outcome?.isDone === false && !this.isFollowed ? this.outcome.text : undefined;
  }

  /** It goes on: that the cloud refuses is still to be told. */
  close(): void {
    this.isLeft = true;
    if (this.isFollowed) this.end(unseen);
  }

  /** The object waits for the result by itself, and tells of a refusal. */
  private get isFollowed(): boolean {
    return this.command !== undefined && this.course.limit === undefined;
  }

  private async send(): Promise<void> {
    const { send, limit, isRunning } = this.course;
    const { foreground } = this;
    const { absences } = foreground;
    try {
      const sent = await send();
      if (this.outcome) return;
      if (!('id' in sent)) return this.end(sent);
      this.command = sent;
      if (this.isLeft && this.isFollowed) return this.end(unseen);
    } catch (error) {
      return this.end({ isDone: false, text: commandFailureText(error) });
    }
    const code = this.early.get(commandKey(this.command.id));
    if (code !== undefined) return this.takeResult(code);
    if (limit !== undefined) {
      const isUnheard = () => this.isLeft || foreground.absences !== absences;
      this.endings.push(foreground.limit(limit, () => (isUnheard() ? this.end(unseen) : this.fail())));
    }
    if (isRunning) this.watch(isRunning());
  }

  private watch(isRunning: boolean): void {
    if (isRunning) this.wasRunning = true;
    // The same event may bring the result, just after this change.
    else if (this.wasRunning && this.command) queueMicrotask(() => this.course.isRunning!() || this.endUnheard());
  }

  private takeResult(code: number): void {
    if (code === done || code === taken) this.end({ isDone: true, text: this.command!.done });
    else this.fail(code);
  }

  private endUnheard(): void {
    if (this.course.hasFailed?.() ?? true) this.fail();
    else this.end(unseen);
  }

  private fail(code?: number): void {
    const { failed } = this.command!;
    this.end({ isDone: false, text: typeof failed === 'string' ? failed : failed(code) });
  }

  private end(outcome: Outcome): void {
    if (this.outcome) return;
    this.outcome = outcome;
    for (const end of this.endings.splice(0)) end();
    this.course.onEnd?.();
  }
}
