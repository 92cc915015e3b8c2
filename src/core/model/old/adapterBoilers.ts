import { isJsonMap, type Json, type JsonMap } from '../../json/json';
import { entriesInOrder } from '../../json/order';
import { readJsonPath } from '../../json/read';
import { controllerGenerationOf, firmwareDateOf } from './controller';
import { isKind, kindCodeOf } from './kinds';
import type { ObjectRecord } from './records/objectRecord';

export interface AdapterModel {
  id: number;
  name: string;
  /** Bit mask of the ways in which the adapter can control the boiler. */
  flag: number;
}

export interface AdapterBrand {
  id: number;
  name: string;
  models: readonly AdapterModel[];
}

/** The boiler that an adapter is set to. An id of 0 means none. */
export interface ChosenBoiler {
  brandId: number | undefined;
  modelId: number;
  brand: AdapterBrand | undefined;
  model: AdapterModel | undefined;
}

/** Boiler adapters and adapters of other heat sources keep the same data under different keys. */
const boilerKeys = {
  list: 'allowed_boiler_models_front',
  models: 'models',
  brand: 'boiler_brand',
  model: 'boiler_model_front',
};
const productKeys = { list: 'allowed_products', models: 'products', brand: 'vendor', model: 'product' };
const keysOf = (adapter: ObjectRecord) => (isKind(adapter, 'boilerAdapter') ? boilerKeys : productKeys);

const noBrand = 65535;
const catalogSince = new Date(2024, 6, 1);
/** The first firmware with brands and models, by kind of adapter. */
const firstFirmware: Readonly<Record<number, number>> = { 3: 12, 4: 13, 5: 17, 29: 0, 30: 0, 31: 0 };

/** Whether a boiler adapter is set by brand and model. Older ones are set by model only. */
export function usesBoilerCatalog(adapter: ObjectRecord): boolean {
  const generation = controllerGenerationOf(adapter);
  if (generation === 'Nova') return true;
  if ((generation !== 'Dune' && generation !== 'Flint') || firmwareDateOf(adapter) <= catalogSince) return false;
  const firmware = readJsonPath(['info', 'fw_version'], adapter.json, 'integer') ?? 0;
  return generation === 'Dune' || firmware >= (firstFirmware[kindCodeOf(adapter) ?? 0] ?? Infinity);
}

/** The brands that an adapter can control, sorted by name, each with its models. */
export function boilerBrands(adapter: ObjectRecord): AdapterBrand[] {
  const keys = keysOf(adapter);
  return numberedEntries(adapter.json[keys.list])
    .map(([id, brand]) => ({ id, name: nameIn(brand), models: modelsIn(brand[keys.models]) }))
    .toSorted((one, other) => (one.name < other.name ? -1 : one.name > other.name ? 1 : 0));
}

export function chosenBoiler(adapter: ObjectRecord): ChosenBoiler {
  const keys = keysOf(adapter);
  const read = (key: string) => readJsonPath(['config', key], adapter.json, 'integer');
  const storedBrand = read(keys.brand);
  const brandId = storedBrand === noBrand ? 0 : storedBrand;
  const modelId = read(keys.model) ?? 0;
  const brand = boilerBrands(adapter).find(({ id }) => id === brandId);
  return { brandId, modelId, brand, model: brand?.models.find(({ id }) => id === modelId) };
}

const modelsIn = (models: Json | undefined): AdapterModel[] =>
  numberedEntries(models).map(([id, model]) => ({
    id,
    name: nameIn(model),
    flag: readJsonPath(['flag'], model, 'integer') ?? 0,
  }));

const nameIn = (entry: JsonMap) => readJsonPath(['name'], entry, 'text') ?? '';

const numberedEntries = (map: Json | undefined): [id: number, entry: JsonMap][] =>
  isJsonMap(map)
    ? entriesInOrder(map).flatMap(([key, entry]) =>
        /^\d+$/.test(key) && isJsonMap(entry) ? [[Number(key), entry]] : [],
      )
    : [];

/** A boiler that a controller drives without an adapter. Its codes identify it. */
export interface ControllerBoiler {
  brand: string;
  model: string;
  codes: readonly number[];
}

/** The boilers that a controller supports itself, in the cloud's order. */
export const controllerBoilers = ({ json }: ObjectRecord): ControllerBoiler[] =>
  entriesInOrder(readJsonPath(['available_boilers'], json, 'map') ?? {}).flatMap(([brand, models]) =>
    isJsonMap(models)
      ? entriesInOrder(models).map(([model]) => ({
          brand,
          model,
          codes: readJsonPath([model], models, 'integers') ?? [],
        }))
      : [],
  );

/**
 * The brand and model that a controller is set to, and the models to choose from. The model is undefined if only the
 * brand matches.
 */
export function chosenControllerBoiler(controller: ObjectRecord) {
  const currentCodes = readJsonPath(['config', 'cfg_boiler'], controller.json, 'integers') ?? [];
  const isSame = ({ codes }: ControllerBoiler, ...places: number[]) =>
    places.every((place) => codes[place] !== undefined && codes[place] === currentCodes[place]);
  // The first and the last code identify a family of models, the second one the model.
  const family = controllerBoilers(controller).filter((boiler) => isSame(boiler, 0, 3));
  const brand = family.at(-1)?.brand;
  const models = family.filter((boiler) => boiler.brand === brand);
  return { brand, model: models.findLast((boiler) => isSame(boiler, 1))?.model, models };
}
