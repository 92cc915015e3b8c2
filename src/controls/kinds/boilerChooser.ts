import { makeAutoObservable, observableRef, reaction } from 'mobx';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import { baseOf } from '../../core/catalog/typeFacts';
import type { JsonMap } from '../../core/json/json';
import { Loading } from '../../core/loading';
import {
  type BoilerChoice,
  type BoilerGroup,
  boilerNameKey,
  type BoilerReference,
  isUniversalAdapter,
  mergeBoilers,
  parseBoilerReference,
  protocolOf,
  protocolsFor,
} from '../../core/model/boilerReference';
import type { CloudObject } from '../../core/objects/cloudObject';

/** Brand and model by the keys of their names, the protocol by its id. */
interface BoilerKeys {
  brand?: string;
  model?: string;
  protocol?: number;
}

const changeProtocolCommand = 47;
const pendingKey = 'settings.boilerBrandModel';

const membersOf = <T>(groups: readonly BoilerGroup<T>[], key: string | undefined): readonly T[] =>
  groups.find((group) => group.key === key)?.members ?? [];

/** The boiler that an adapter controls, and the choice of another: brand, model and, if there are several, protocol. */
export class BoilerChooser {
  readonly reference: Loading<BoilerReference>;
  /** The unsaved choices, and the `reportedCodes` at that time. */
  private unsavedChoice: (BoilerKeys & { reportedCodes: string }) | undefined = undefined;
  private unwatch: (() => void) | undefined;

  constructor(
    private readonly object: CloudObject,
    private readonly saveCommand: number,
    fetch: () => Promise<JsonMap>,
  ) {
    this.reference = new Loading(async () => parseBoilerReference(await fetch()));
    makeAutoObservable<
      BoilerChooser,
      'unsavedChoice' | 'unwatch' | 'object' | 'saveCommand' | 'base' | 'adapterChoice' | 'reportedCodes'
    >(this, {
      unsavedChoice: observableRef,
      unwatch: false,
      object: false,
      saveCommand: false,
      base: false,
      // Not computed: they read the object, which notifies its observers itself.
      adapterChoice: false,
      reportedCodes: false,
      shownChoice: false,
      models: false,
      protocols: false,
      isBusy: false,
      hasFailed: false,
    });
  }

  open(): void {
    void this.reference.load();
    this.unwatch = reaction(
      () => this.isBusy,
      (isBusy) => {
        if (!isBusy && this.hasFailed) this.dropChoice();
      },
    );
  }

  close(): void {
    this.unwatch?.();
    this.reference.close();
  }

  get isBusy(): boolean {
    return this.object.isPathPending(pendingKey);
  }

  get hasFailed(): boolean {
    return this.object.hasPathFailed(pendingKey);
  }

  /** The brands that the adapter can control, each with its models. */
  get brands() {
    const { value } = this.reference;
    return value ? mergeBoilers(protocolsFor(value, this.object.type, this.base)) : [];
  }

  get models() {
    return membersOf(this.brands, this.shownChoice.brand);
  }

  /** The protocols under which the chosen model exists. */
  get protocols(): readonly BoilerChoice[] {
    return membersOf(this.models, this.shownChoice.model);
  }

  get shownChoice(): BoilerKeys {
    return this.unsavedChoice?.reportedCodes === this.reportedCodes ? this.unsavedChoice : this.adapterChoice;
  }

  pickBrand(brand: string): void {
    if (brand !== this.shownChoice.brand) this.choose({ brand });
  }

  /** Returns the boiler to save, unless the user must choose a protocol. */
  pickModel(model: string): BoilerChoice | undefined {
    const protocols = membersOf(this.models, model);
    // The adapter can have reported another brand while the list of models was open.
    if (!protocols.length) return undefined;
    const isCurrent = ({ protocol }: BoilerChoice) => protocol.id === this.adapterChoice.protocol;
    const choice = protocols.length === 1 ? protocols[0] : protocols.find(isCurrent);
    this.choose({ brand: this.shownChoice.brand, model, protocol: choice?.protocol.id });
    return choice;
  }

  pickProtocol(protocol: number): BoilerChoice | undefined {
    this.choose({ ...this.shownChoice, protocol });
    return this.protocols.find((choice) => choice.protocol.id === protocol);
  }

  /** Drops the unsaved choices. */
  dropChoice(): void {
    this.unsavedChoice = undefined;
  }

  /** Whether the adapter must be switched to another protocol for this boiler. */
  needsOtherProtocol({ protocol }: BoilerChoice): boolean {
    return isUniversalAdapter(this.object.type) && protocol.id !== this.adapterChoice.protocol;
  }

  async save({ protocol, brand, model, func }: BoilerChoice): Promise<void> {
    const { object } = this;
    if (protocol.id === this.adapterChoice.protocol && `${brand} ${model}` === this.reportedCodes) return;
    const boiler = { brand, model, func };
    const [command, data] = isUniversalAdapter(object.type)
      ? [changeProtocolCommand, { ...boiler, type: protocol.code! }]
      : [this.saveCommand, boiler];
    await object.sendObjectCommand(command, data, new Set([pendingKey]));
  }

  private choose(keys: BoilerKeys): void {
    this.unsavedChoice = { ...keys, reportedCodes: this.reportedCodes };
  }

  private get base(): number | undefined {
    return baseOf(catalogIfLoaded()?.types.get(this.object.type));
  }

  /** The codes of brand and model as the adapter reports them. */
  private get reportedCodes(): string {
    return `${this.object.valueAt('dashboard.boiler.brand')} ${this.object.valueAt('dashboard.boiler.model')}`;
  }

  private get adapterChoice(): BoilerKeys {
    const { value } = this.reference;
    const protocol = value && protocolOf(value, this.object.type, this.base);
    const [brandCode, modelCode] = this.reportedCodes.split(' ');
    const brand = protocol?.brands.find(({ code }) => String(code) === brandCode);
    const model = brand?.models.find(({ code }) => String(code) === modelCode);
    return {
      brand: brand && boilerNameKey(brand.name),
      model: model && boilerNameKey(model.name),
      protocol: protocol?.id,
    };
  }
}
