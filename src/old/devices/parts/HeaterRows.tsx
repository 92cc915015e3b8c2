import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { failureDetails } from '../../../core/api/errors';
import { Commands } from '../../../core/api/old/commands';
import type { App } from '../../../core/app';
import { bind, type Bound } from '../../../core/bound';
import type { JsonMap } from '../../../core/json/json';
import { boilerBrands, chosenBoiler } from '../../../core/model/old/adapterBoilers';
import { isKind } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { StaleAnswer } from '../../../core/turns';
import { useServices } from '../../../ui/services';
import { NamedRow } from './NamedRow';

/** The paths and parameters of brand and model. */
const boilerSettings = {
  command: 'send_opentherm_program_3x_system',
  brand: { at: 'config.boiler_brand', param: 'boiler_brand' },
  model: { at: 'config.boiler_model_front', param: 'boiler_model_front' },
};
const productSettings = {
  command: 'set_pwm_adapter',
  brand: { at: 'config.vendor', param: 'vendor_id' },
  model: { at: 'config.product', param: 'product_id' },
};

const settingsOf = (adapter: ObjectRecord) => (isKind(adapter, 'boilerAdapter') ? boilerSettings : productSettings);

function bindBrand(holder: ObjectHolder, { oldCabinet, foreground }: App): Bound<number> {
  const { record } = holder;
  const isBoiler = isKind(record, 'boilerAdapter');
  const { command, brand, model } = settingsOf(record);
  const { brandId, modelId } = chosenBoiler(record);
  const send = (params: JsonMap) => new Commands(oldCabinet).sendCommand(record, command, params);

  const replaceBrand = (id: number) => {
    // First clears the model of a boiler, or the brand of another heater.
    const [clearedParam, clearedId] = isBoiler ? [model.param, modelId] : [brand.param, brandId];
    const sendBrand = () =>
      send({ [brand.param]: id }).catch(async (failure) => {
        if (clearedId && failureDetails(failure)) {
          await foreground.whenActive();
          await send({ [clearedParam]: clearedId });
        }
        throw failure;
      });
    return holder.sendAfter(send({ [clearedParam]: 0 }), sendBrand);
  };
  return bind(
    () => brandId,
    (id) => {
      if (id === brandId) return void holder.changeBy({ [brand.at]: id }, () => send({ [brand.param]: id }));
      // The model is named even where it stays, so that one chosen meanwhile is sent after the brand.
      const values = { [brand.at]: id, [model.at]: isBoiler ? 0 : modelId };
      const optionsAt = (path: string) => (path === model.at && !isBoiler ? { staleSnapshots: 0 } : undefined);
      void holder.changeBy(values, () => replaceBrand(id), optionsAt);
    },
  );
}

/** Chooses the brand and model of the boiler or other heater that an adapter controls. */
export const HeaterRows = observer(function HeaterRows({ holder }: HolderProps) {
  const { app } = useServices();
  const { record } = holder;
  const isBoiler = isKind(record, 'boilerAdapter');
  const { command, model: modelSetting } = settingsOf(record);
  const heater = chosenBoiler(record);
  const models = heater.brand?.models ?? [];
  const noChoice: [number, string] = [0, translate('Не выбрано')];
  const named = (choices: readonly { id: number; name: string }[]) =>
    new Map([noChoice, ...choices.map(({ id, name }): [number, string] => [id, name])]);
  const setModel = (id: number) => {
    const send = async () => {
      // Without the brand that was chosen just before, the number would stand for a model of the old brand.
      if (chosenBoiler(holder.record).brandId !== heater.brandId) throw new StaleAnswer();
      await new Commands(app.oldCabinet).sendCommand(record, command, { [modelSetting.param]: id });
    };
    void holder.changeBy({ [modelSetting.at]: id }, send);
  };
  const model = bind(() => heater.model?.id ?? 0, setModel);
  const text = translate('Для правильного управления котлом и точного описания его ошибок.');
  const brandTitle = isBoiler ? translate('Бренд котла') : translate('Бренд устройства');
  return (
    <>
      <NamedRow
        title={brandTitle}
        help={{ title: brandTitle, text }}
        names={named(boilerBrands(record))}
        bound={bindBrand(holder, app)}
        id="adapter.brand"
      />
      <NamedRow
        title={isBoiler ? translate('Модель котла') : translate('Модель устройства')}
        help={{ title: translate('Модель котла'), text }}
        names={models.length ? named(models) : [translate('Все модели')]}
        bound={model}
        id="adapter.model"
      />
    </>
  );
});
