import { makeAutoObservable, observableRef, observableShallow, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import { type Turn, Turns } from '../../core/turns';

/** How a step's content answers its question. Only the current step can answer, and only once. */
export interface Step<T> {
  answer(value: T): void;
  back(): void;
  cancel(): void;
}

export interface Question<T> {
  /** Distinguishes questions that can come at the same place in the script; by default the title does. */
  id?: string;
  title: string;
  subtitle?: string;
  canGoBack?: boolean;
  /** Gives the sheet a fixed height, for a list that is loaded or searched. */
  isTall?: boolean;
  content: (step: Step<T>) => ReactNode;
}

export type Ask = <T>(question: Question<T>) => Promise<T>;
export type Script<R> = (ask: Ask) => Promise<R>;

/** A question that has been asked, with its place in the script. */
export interface AskedStep {
  key: string;
  questionIndex: number;
  title: string;
  subtitle?: string;
  canGoBack: boolean;
  isTall?: boolean;
  content: () => ReactNode;
  step: Step<unknown>;
  resolve: (value: unknown) => void;
}

/** Runs a script of questions. Going back runs it again from its start, with the earlier answers filled in. */
export class Decision<R> {
  /** The steps that were shown and may be shown again. */
  steps: AskedStep[] = [];
  currentStep: AskedStep | undefined = undefined;
  isForward = true;
  /** The current step, until it has its answer. */
  private openStep: AskedStep | undefined = undefined;
  private hasLeft = false;
  private answers: { key: string; value: unknown }[] = [];
  private readonly turns = new Turns();
  private resolveRun: (result: R | undefined) => void = () => undefined;
  private rejectRun: (error: unknown) => void = () => undefined;

  constructor(
    private readonly script: Script<R>,
    private readonly openSheet: () => void,
  ) {
    makeAutoObservable<
      Decision<R>,
      'openStep' | 'hasLeft' | 'answers' | 'turns' | 'resolveRun' | 'rejectRun' | 'script' | 'openSheet'
    >(this, {
      steps: observableShallow,
      currentStep: observableRef,
      openStep: false,
      hasLeft: false,
      answers: false,
      turns: false,
      resolveRun: false,
      rejectRun: false,
      script: false,
      openSheet: false,
      run: false,
    });
  }

  run(): Promise<R | undefined> {
    return new Promise((resolve, reject) => {
      this.resolveRun = resolve;
      this.rejectRun = reject;
      this.runScript();
    });
  }

  back(): void {
    if (!this.openStep?.canGoBack) return;
    this.isForward = false;
    this.answers.length = this.openStep.questionIndex - 1;
    this.runScript();
  }

  /** Ends the script at its current or next question. If it asks no more, its result still counts. */
  leave(): void {
    this.hasLeft = true;
    if (this.openStep) this.resolveRun(undefined);
  }

  /** The previous run stops at its next question, which never gets an answer. */
  private runScript(): void {
    const turn = this.turns.next();
    let questionIndex = 0;
    this.openStep = undefined;
    this.script((question) => this.ask(question, questionIndex++, turn)).then(
      (result) => !turn.isOver && this.resolveRun(result),
      (error: unknown) => !turn.isOver && this.rejectRun(error),
    );
  }

  private ask<T>(question: Question<T>, questionIndex: number, turn: Turn): Promise<T> {
    const key = question.id ?? question.title;
    return new Promise((resolve) => {
      if (turn.isOver) return;
      const earlierAnswer = this.answers[questionIndex];
      if (earlierAnswer?.key === key) return resolve(earlierAnswer.value as T);
      if (this.hasLeft) return this.resolveRun(undefined);
      this.answers.length = questionIndex;
      this.showStep(question, questionIndex, key, resolve as (value: unknown) => void);
    });
  }

  private showStep<T>(question: Question<T>, questionIndex: number, key: string, resolve: AskedStep['resolve']): void {
    const stepKey = `${questionIndex} ${key}`;
    const stepIndex = this.steps.findIndex((seen) => seen.key === stepKey);
    const step = this.steps[stepIndex]?.step ?? this.makeStep(key);
    const { title, subtitle, canGoBack = true, isTall, content } = question;
    const askedStep: AskedStep = {
      key: stepKey,
      questionIndex,
      title,
      subtitle,
      canGoBack: canGoBack && questionIndex > 0,
      isTall,
      content: () => content(step),
      step,
      resolve,
    };
    const isFirstShown = !this.steps.length;
    if (stepIndex < 0) this.steps = [...this.steps.filter((seen) => seen.questionIndex < questionIndex), askedStep];
    else this.steps[stepIndex] = askedStep;
    this.currentStep = askedStep;
    this.openStep = askedStep;
    if (isFirstShown) this.openSheet();
  }

  /**
   * Makes the functions by which a view answers. They stay the same while it is mounted: a request that it has sent before
   * "Back" can then answer once the step is shown again.
   */
  private makeStep(key: string): Step<unknown> {
    const isOpen = () => this.openStep?.step === step;
    const step: Step<unknown> = {
      answer: (value) => {
        if (!isOpen()) return;
        const { resolve } = this.openStep!;
        this.openStep = undefined;
        runInAction(() => (this.isForward = true));
        this.answers.push({ key, value });
        resolve(value);
      },
      back: () => isOpen() && this.back(),
      cancel: () => isOpen() && this.leave(),
    };
    return step;
  }
}
