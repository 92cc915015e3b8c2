import { makeAutoObservable } from 'mobx';
import { useState } from 'react';
import type { Bound } from '../../src/core/bound';
import { localBound } from '../../src/ui/fields/localBound';

/** A value that lives as long as its component. */
export function useBound<T>(initialValue: T, overrides?: Partial<Bound<T>>): Bound<T> {
  return useState(() => Object.assign(localBound(initialValue), overrides))[0];
}

class Command implements Bound<boolean> {
  value = false;
  isBusy = false;
  readonly isEnabled = true;

  constructor(
    private readonly succeeds: boolean,
    private readonly duration: number,
  ) {
    makeAutoObservable(this);
  }

  set(value: boolean): void {
    const before = this.value;
    this.value = value;
    this.isBusy = true;
    setTimeout(() => this.finish(this.succeeds ? value : before), this.duration);
  }

  private finish(value: boolean): void {
    this.value = value;
    this.isBusy = false;
  }
}

/** A switch whose command takes a while, then succeeds or fails. */
export function useCommand(isTaken: boolean, time = 300): Bound<boolean> {
  return useState(() => new Command(isTaken, time))[0];
}
