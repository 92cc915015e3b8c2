import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../controls/showRecord';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { entriesInOrder } from '../../core/json/order';
import { translate } from '../../core/texts/translate';
import { pickOption } from '../../ui/choices/pickOption';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { setBoiler } from './changes';

type Model = [name: string, codes: Json];

/** The boiler that the controller drives, of those that it knows. */
export const BoilerSection = observer(function BoilerSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const known = holder.valueAt('available_boilers');
  const brands = isJsonMap(known) ? entriesInOrder(known).filter(([, models]) => isJsonMap(models)) : [];
  const modelsOf = (brand?: string): Model[] =>
    entriesInOrder((brands.find(([name]) => name === brand)?.[1] ?? {}) as JsonMap);

  // The first and the last code tell the family of models, the second one the model.
  const set = holder.valueAt('config.cfg_boiler');
  const agrees = ([, codes]: Model, ...places: number[]) =>
    Array.isArray(set) &&
    Array.isArray(codes) &&
    places.every((place) => set[place] !== undefined && set[place] === codes[place]);
  const brand = brands.findLast(([name]) => modelsOf(name).some((model) => agrees(model, 0, 3)))?.[0];
  const models = modelsOf(brand).filter((model) => agrees(model, 0, 3));
  const model = models.findLast((each) => agrees(each, 0, 1, 3))?.[0];

  const pick = async (title: string, names: string[], value?: string) =>
    pickOption(navigator, { title, options: names.map((name) => ({ value: name, label: name })), value, id: 'boiler' });
  const pickBrand = async () => {
    const names = brands.map(([name]) => name);
    const [first] = modelsOf(await pick(translate('Бренд котла'), names, brand));
    if (first) await setBoiler(holder, first[1]);
  };
  const pickModel = async () => {
    const names = models.map(([name]) => name);
    const chosen = await pick(translate('Модель котла'), names, model);
    const found = models.find(([name]) => name === chosen);
    if (found) await setBoiler(holder, found[1]);
  };
  return (
    <Section title={translate('Котёл')} look="card">
      <Row
        title={translate('Бренд котла')}
        value={brand}
        isDisabled={!brands.length}
        onPress={() => void pickBrand()}
        id="controller.boilerBrand"
      />
      <Row
        title={translate('Модель котла')}
        value={model}
        isDisabled={!models.length}
        onPress={() => void pickModel()}
        id="controller.boilerModel"
      />
    </Section>
  );
});
