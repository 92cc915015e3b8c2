import { makeAutoObservable } from 'mobx';
import { useState } from 'react';
import { bind, type Bound } from '../../src/core/bound';

class Value<T> {
  constructor(public value: T) {
    makeAutoObservable(this);
  }
}

/** A value that lives as long as the piece that shows it. */
export function useBound<T>(first: T, more?: Partial<Bound<T>>): Bound<T> {
  return useState(() => {
    const state = new Value(first);
    const bound = bind<T>(
      () => state.value,
      (value) => {
        state.value = value;
      },
    );
    return Object.defineProperties(bound, Object.getOwnPropertyDescriptors(more ?? {}));
  })[0];
}
