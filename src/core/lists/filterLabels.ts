import { catalogIfLoaded } from '../catalog/catalog';
import { typeName } from '../catalog/typeFacts';
import { isJsonMap, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { catalogText } from '../texts/catalogTexts';
import { decodeCharacters } from '../texts/characters';
import { translate } from '../texts/translate';

/** The sockets of a controller, as they are printed on it. */
const ports: Readonly<Record<number, string>> = {
  1: 'Д1 - Д5',
  2: 'Т1 - Т3',
  3: 'СВЕТ, ЗВУК',
  4: 'ABC, DEF, GHI',
  5: 'АКБ',
  6: 'ПИТ',
  7: 'ТОК',
  8: 'НАПРЯЖЕНИЕ',
  9: 'ДОП',
  10: 'Радио',
  11: 'LoRa',
};
const cloudLink = 12;

const labelReaders: Readonly<Record<string, (code: number, names: JsonMap) => string | undefined>> = {
  systems: (id, names) => decodeCharacters(readJsonPath([String(id), 'name'], names, 'text') ?? ''),
  categories(code) {
    const category = catalogIfLoaded()?.deviceCategories.get(code);
    return isJsonMap(category) ? catalogText(`devices.categories.${category.plural}`) : undefined;
  },
  types(code) {
    const catalog = catalogIfLoaded();
    const family = catalog?.families.get(code);
    return family ? catalogText(family.plural) : catalog?.view(code, typeName);
  },
  statuses(code) {
    const key = catalogIfLoaded()?.states.get(code)?.key;
    return key && catalogText(key);
  },
  connections: (port) => (port === cloudLink ? translate('Подключение системы к серверу') : ports[port]),
};

/** The label of a filter's value; `names` are the filter's controllers by id. */
export function filterLabel(section: string, value: string, names: JsonMap): string {
  const code = readJsonPath([], value, 'integer');
  const label =
    Object.hasOwn(labelReaders, section) && code !== undefined ? labelReaders[section]!(code, names) : undefined;
  return label || value;
}
