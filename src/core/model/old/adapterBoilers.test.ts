/*
 * Checks how the brand and model catalogue of an adapter is read from the cloud's JSON, and how a
 * controller's own boiler is found by its codes. Each case turns a small piece of JSON into an
 * object record and hands it to the function under test. The catalogue is given as text through
 * parseCloudJson, because its order of keys matters.
 */
import { expect, test } from 'vitest';
import type { JsonMap } from '../../json/json';
import { parseCloudJson } from '../../json/order';
import { boilerBrands, chosenBoiler, chosenControllerBoiler, usesBoilerCatalog } from './adapterBoilers';
import { parseObjectRecord } from './records/parse';

const [dune, flint, nova, cedar] = [0x33, 0x40, 0x70, 0x32];
/**
 * Months count from zero, so both are 1 June, in seconds as the record stores them. The catalogue
 * needs firmware later than 1 July 2024, which lies between them.
 */
const [in2023, in2025] = [2023, 2025].map((year) => Date.UTC(year, 5) / 1000);

// On Flint the version must reach the minimum for the kind: 13 for kind 4, while kind 29 needs 0,
// so a missing version, read as 0, passes. Kind 2 has no minimum and fails even with 99.
test.each([
  ['eBus 12', 4, '12', flint, in2025, false],
  ['eBus 13', 4, '13', flint, in2025, true],
  ['Lemax without a version', 29, undefined, flint, in2025, true],
  ['a bus that never takes it', 2, '99', flint, in2025, false],
  ['any adapter', 2, undefined, dune, undefined, true],
  ['an older firmware', 29, '99', dune, in2023, false],
  ['the newest', 2, undefined, nova, in2023, true],
  ['an old one', 29, '99', cedar, in2025, false],
])('%s: adapter %d of version %s on controller %d', (_, kind, version, model, firmware, expected) => {
  const json: JsonMap = { cloud_type: kind, info: { fw_version: version ?? null }, system_info_dev: model };
  // Without this key the firmware date falls back to the current time, which lets the Dune row
  // without a date pass.
  if (firmware) json.system_vermain_ts = firmware;
  expect(usesBoilerCatalog(parseObjectRecord(json))).toBe(expected);
});

test('sorts brands by name, keeps the cloud’s order of models, and finds the chosen ones by id', () => {
  // A plain object would list 2 before 9, since integer keys come in ascending order. The key "x"
  // is no number, so its entry is dropped.
  const models = '{"9":{"name":"Nine","flag":7},"2":{"name":"Two"},"x":{"name":"?"}}';
  const list = `{"3":{"name":"Zeta","models":${models}},"7":{"name":"Alpha"},"8":null}`;
  const read = (config: string) =>
    parseObjectRecord(
      parseCloudJson(`{"cloud_type":4,"allowed_boiler_models_front":${list},"config":${config}}`) as JsonMap,
    );
  expect(boilerBrands(read('{}'))).toEqual([
    { id: 7, name: 'Alpha', models: [] },
    {
      id: 3,
      name: 'Zeta',
      models: [
        { id: 9, name: 'Nine', flag: 7 },
        { id: 2, name: 'Two', flag: 0 },
      ],
    },
  ]);
  const chosen = (config: string) => {
    const { brandId, modelId, brand, model } = chosenBoiler(read(config));
    return [brandId, modelId, brand?.name, model?.name];
  };
  expect(chosen('{"boiler_brand":3,"boiler_model_front":9}')).toEqual([3, 9, 'Zeta', 'Nine']);
  // The stored 65535 becomes 0, and no brand in the list has that id. The missing model id is read
  // as 0 too.
  expect(chosen('{"boiler_brand":65535}')).toEqual([0, 0, undefined, undefined]);
});

test('reads the model of an adapter of other heat sources, also if it has no brands', () => {
  const config = { vendor: 65_535, product: 4 };
  expect(chosenBoiler(parseObjectRecord({ cloud_type: 1480, config }))).toMatchObject({ brandId: 0, modelId: 4 });
});

test('finds a controller’s boiler by its codes, and none if the list of codes is too short', () => {
  // The codes at places 0 and 3 select the family and the one at place 1 the model; place 2 isn't
  // compared, so 9 matches 0 below.
  const available: JsonMap = { Norte: { Comfort: [1, 5, 0, 2], Solo: [1, 6, 0, 2] }, Aldo: { Turbo: [3] } };
  const chosen = (...codes: number[]) => {
    const { brand, model, models } = chosenControllerBoiler(
      parseObjectRecord({ cloud_type: 14727, available_boilers: available, config: { cfg_boiler: codes } }),
    );
    return [brand, model, models.length];
  };
  expect(chosen(1, 6, 9, 2)).toEqual(['Norte', 'Solo', 2]);
  expect(chosen(1, 7, 9, 2)).toEqual(['Norte', undefined, 2]);
  // Turbo shares the code 3, but neither list has a place 3, and a missing code never counts as
  // equal.
  expect(chosen(3)).toEqual([undefined, undefined, 0]);
});
