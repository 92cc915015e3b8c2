import { observable, runInAction } from 'mobx';
import { bind, type Bound } from '../../core/bound';

/** A value that belongs to its editor until the editor hands it over. */
export function localBound<T>(first: T): Bound<T> & { readonly value: T } {
  const box = observable.box(first, { deep: false });
  return bind<T>(
    () => box.get(),
    (value) => runInAction(() => box.set(value)),
  ) as Bound<T> & { readonly value: T };
}
