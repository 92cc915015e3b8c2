/*
 * Keeps opened copies of a programme's circuits and derives the scheme model from them. While
 * open, a reaction follows the ids of the children, opens a copy of each known one and closes
 * those no longer listed. Lookups prefer the opened copy and otherwise use the object related to
 * the programme. Each call of open needs a later close, which ends the reaction and closes the
 * copies.
 */
import { compareStructural, computed, observable, reaction, runInAction } from 'mobx';
import { relatedObject } from '../../../../core/catalog/binding/values';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import type { ObjectStore } from '../../../../core/objects/objectStore';
import { buildSchemeModel, idsAt } from './model';

/** Opens the circuits and boilers of a heating programme, whose own events lack the sources of heat requests. */
export class OpenCircuits {
  private readonly openedCircuits = observable.map<number, CloudObject>([], { deep: false });
  /**
   * Each run builds new objects, so without the structural comparison every recomputation would
   * count as a change.
   */
  private readonly computedModel = computed(() => buildSchemeModel(this.programme, this.circuits), {
    equals: compareStructural,
  });
  private stopWatching: (() => void) | undefined;

  constructor(
    readonly programme: CloudObject,
    private readonly objects: Pick<ObjectStore, 'copyObject' | 'openObject' | 'closeObject'>,
  ) {}

  /** Changes with the heat requests, not with every measured temperature. */
  get model() {
    return this.computedModel.get();
  }

  find(id: number): CloudObject | undefined {
    return this.openedCircuits.get(id) ?? relatedObject(this.programme, id);
  }

  open(): void {
    this.stopWatching = reaction(
      () => {
        // A child can be listed before its object is known. The known ids are therefore compared
        // too, so that the reaction runs again once the object appears, even if the list stays the
        // same.
        const ids = this.circuitIds;
        return { ids, known: ids.filter((id) => relatedObject(this.programme, id)) };
      },
      ({ ids, known }) => this.updateOpened(ids, known),
      { fireImmediately: true, equals: compareStructural },
    );
  }

  close(): void {
    this.stopWatching?.();
    // Comes after the reaction has stopped, so nothing opens the circuits again. Empty lists make
    // every opened circuit obsolete.
    this.updateOpened([], []);
  }

  private get circuitIds(): number[] {
    return [...new Set(idsAt(this.programme, 'dashboard.children'))];
  }

  private get circuits(): CloudObject[] {
    return this.circuitIds.flatMap((id) => this.find(id) ?? []);
  }

  private updateOpened(ids: readonly number[], knownIds: readonly number[]) {
    // One action for all changes, so observers don't see a half-updated map.
    runInAction(() => {
      for (const [id, circuit] of this.openedCircuits) {
        // Checks the listed ids, not the known ones, so a copy stays open while its related object
        // is missing.
        if (ids.includes(id)) continue;
        this.objects.closeObject(circuit);
        this.openedCircuits.delete(id);
      }
      for (const id of knownIds) {
        if (this.openedCircuits.has(id)) continue;
        // The object exists, since the known ids were filtered by the same lookup. A copy is
        // opened, so the programme's own instance is not the one closed later.
        const circuit = this.objects.copyObject(relatedObject(this.programme, id)!);
        this.objects.openObject(circuit);
        this.openedCircuits.set(id, circuit);
      }
    });
  }
}
