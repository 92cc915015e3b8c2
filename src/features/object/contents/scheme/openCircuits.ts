import { compareStructural, computed, observable, reaction, runInAction } from 'mobx';
import { relatedObject } from '../../../../core/catalog/binding/values';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import type { ObjectStore } from '../../../../core/objects/objectStore';
import { buildSchemeModel, idsAt } from './model';

/** Opens the circuits and boilers of a heating system, whose own events lack the sources of heat requests. */
export class OpenCircuits {
  private readonly opened = observable.map<number, CloudObject>([], { deep: false });
  private readonly scheme = computed(() => buildSchemeModel(this.system, this.all), { equals: compareStructural });
  private unwatch: (() => void) | undefined;

  constructor(
    readonly system: CloudObject,
    private readonly objects: Pick<ObjectStore, 'copyObject' | 'openObject' | 'closeObject'>,
  ) {}

  /** Changes with the heat requests, not with every measured temperature. */
  get model() {
    return this.scheme.get();
  }

  find(id: number): CloudObject | undefined {
    return this.opened.get(id) ?? relatedObject(this.system, id);
  }

  open(): void {
    this.unwatch = reaction(
      () => {
        const ids = this.ids;
        return { ids, known: ids.filter((id) => relatedObject(this.system, id)) };
      },
      ({ ids, known }) => this.follow(ids, known),
      { fireImmediately: true, equals: compareStructural },
    );
  }

  close(): void {
    this.unwatch?.();
    this.follow([], []);
  }

  private get ids(): number[] {
    return [...new Set(idsAt(this.system, 'dashboard.children'))];
  }

  private get all(): CloudObject[] {
    return this.ids.flatMap((id) => this.find(id) ?? []);
  }

  private follow(ids: readonly number[], known: readonly number[]) {
    runInAction(() => {
      for (const [id, circuit] of this.opened) {
        if (ids.includes(id)) continue;
        this.objects.closeObject(circuit);
        this.opened.delete(id);
      }
      for (const id of known) {
        if (this.opened.has(id)) continue;
        const circuit = this.objects.copyObject(relatedObject(this.system, id)!);
        this.objects.openObject(circuit);
        this.opened.set(id, circuit);
      }
    });
  }
}
