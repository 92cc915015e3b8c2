import { observable, runInAction } from 'mobx';
import { bind, type Bound } from '../../core/bound';

/** A local value, for an editor that reports it only at the end. */
export function localBound<T>(initialValue: T): Bound<T> & { readonly value: T } {
  const box = observable.box(initialValue, { deep: false });
  return bind<T>(
    () => box.get(),
    (value) => runInAction(() => box.set(value)),
  ) as Bound<T> & { readonly value: T };
}
