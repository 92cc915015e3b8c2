import { makeAutoObservable } from 'mobx';
import { useState } from 'react';
import { bind, type Bound } from '../../src/core/bound';

class Value<T> {
  constructor(public value: T) {
    makeAutoObservable(this);
  }

  set(value: T): void {
    this.value = value;
  }
}

/** A value that lives as long as the piece that shows it. */
export function useBound<T>(first: T, more?: Partial<Bound<T>>): Bound<T> {
  return useState(() => {
    const state = new Value(first);
    const bound = bind<T>(
      () => state.value,
      (value) => state.set(value),
    );
    return Object.defineProperties(bound, Object.getOwnPropertyDescriptors(more ?? {}));
  })[0];
}

class Command implements Bound<boolean> {
  value = false;
  isBusy = false;
  readonly isEnabled = true;

  constructor(
    private readonly isTaken: boolean,
    private readonly time: number,
  ) {
    makeAutoObservable(this);
  }

  set(value: boolean): void {
    const before = this.value;
    this.value = value;
    this.isBusy = true;
    setTimeout(() => this.end(this.isTaken ? value : before), this.time);
  }

  private end(value: boolean): void {
    this.value = value;
    this.isBusy = false;
  }
}

/** A switch whose command takes a while, and is taken or refused. */
export function useCommand(isTaken: boolean, time = 300): Bound<boolean> {
  return useState(() => new Command(isTaken, time))[0];
}
