import { compareStructural, computed } from 'mobx';
import { connectionLabel, serialNumber, typeTitle } from '../catalog/binding/facts';
import { objectStatus } from '../catalog/binding/status';
import { catalogIfLoaded } from '../catalog/catalog';
import { presentation } from '../catalog/statuses';
import { programmeKind, typeCode } from '../model/typeCode';
import type { CloudObject } from '../objects/cloudObject';
import { catalogText } from '../texts/catalogTexts';
import { matchText, type SearchableText, searchable } from '../texts/searchText';
import type { AccountQuery, QueryWord, SearchedState } from './accountQuery';

/**
 * An object that can be found. Its texts are prepared once, and again only when they change, as long as they are being
 * observed.
 */
export class SearchedObject {
  private readonly facts = computed(() => this.readFacts(), { equals: compareStructural });
  private readonly ownTexts = computed(() => searchable(this.facts.get().own));
  private readonly status = computed(
    () => {
      const { name = '', tone } = objectStatus(this.object);
      return { name, tone, isArmed: isArmed(this.object) };
    },
    { equals: compareStructural },
  );

  /** @param prepare prepares and caches texts that many objects share, such as the names of their types */
  constructor(
    readonly object: CloudObject,
    private readonly systemOf: (object: CloudObject) => CloudObject | undefined,
    private readonly prepare: (text: string) => SearchableText,
  ) {}

  get type(): number {
    return this.facts.get().type;
  }

  /** Keeps the texts ready while an observer calls it. */
  keep(): void {
    this.ownTexts.get();
  }

  /**
   * Whether the object is of the kind that the query means. If it means none: whether the object's own texts have all
   * words of the query, or else the object has a type and a state that the query names, and its other words.
   */
  fits(query: AccountQuery): boolean {
    const { kind, words } = query;
    if (!words.length) return false;
    if (kind) return this.isProgramme === (kind === 'programs');
    const ownTexts = [this.ownTexts.get()];
    if (words.every((word) => this.hasWord(word, ownTexts))) return true;
    return this.hasNamedType(query) && this.hasNamedState(query) && this.hasFreeWords(query);
  }

  private get isProgramme(): boolean {
    return typeCode(this.type).kind === programmeKind;
  }

  private readFacts() {
    const { object } = this;
    const { type, name } = object;
    const family = catalogIfLoaded()?.families.get(typeCode(type).family);
    const around = [this.systemOf(object)?.name, typeTitle(object), family && catalogText(family.singular)];
    return {
      type,
      own: [name, connectionLabel(object), serialNumber(object)].filter(Boolean).join(' '),
      around: around.filter((text) => text !== undefined),
    };
  }

  /** Also true if the query names no type. */
  private hasNamedType({ families, deviceTypes, programmeTypes }: AccountQuery): boolean {
    if (families.size + deviceTypes.size + programmeTypes.size === 0) return true;
    const { subtype, family } = typeCode(this.type);
    return families.has(family) || (this.isProgramme ? programmeTypes : deviceTypes).has(subtype);
  }

  /** Also true if the query names no state. */
  private hasNamedState({ states }: AccountQuery): boolean {
    return !states.length || states.some((state) => this.hasState(state));
  }

  private hasFreeWords({ freeWords }: AccountQuery): boolean {
    if (!freeWords.length) return true;
    const texts = [this.ownTexts.get(), ...this.facts.get().around.map(this.prepare)];
    return freeWords.every((word) => this.hasWord(word, texts));
  }

  private hasWord({ id, search }: QueryWord, texts: readonly SearchableText[]): boolean {
    return id === String(this.object.id) || texts.some((text) => matchText(search, text).isFull);
  }

  private hasState(state: SearchedState): boolean {
    const { name, tone, isArmed: armed } = this.status.get();
    switch (state) {
      case 'offline':
        return name === 'noConnection';
      case 'alarm':
        return tone === 'danger';
      case 'warning':
        return tone === 'warning';
      case 'error':
        return /error|malfunction/i.test(name);
      case 'update':
        return name === 'updateRequired';
      case 'armed':
        return armed === true;
      case 'disarmed':
        return armed === false;
    }
  }
}

/** Undefined for an object that doesn't guard anything. */
function isArmed(object: CloudObject): boolean | undefined {
  const { switchIcon, onStatuses = [] } = catalogIfLoaded()?.view(object.type, presentation) ?? {};
  return switchIcon === 'shield' ? onStatuses.includes(Number(object.valueAt('state.status'))) : undefined;
}
