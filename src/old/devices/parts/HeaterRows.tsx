import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { Commands } from '../../../core/api/commands';
import { failureDetails } from '../../../core/api/errors';
import { bind } from '../../../core/bound';
import type { JsonMap } from '../../../core/json/json';
import { boilerBrands, chosenBoiler } from '../../../core/model/adapterBoilers';
import { isKind } from '../../../core/model/kinds';
import { translate } from '../../../core/texts/translate';
import { OptionRow } from '../../../ui/rows/OptionRow';
import { useServices } from '../../../ui/services';

/** The paths and parameters of brand and model. A new brand is sent only after `first` has been reset to 0. */
const boilerSettings = {
  command: 'send_opentherm_program_3x_system',
  brand: { at: 'config.boiler_brand', param: 'boiler_brand' },
  model: { at: 'config.boiler_model_front', param: 'boiler_model_front' },
  first: 'boiler_model_front',
};
const productSettings = {
  command: 'set_pwm_adapter',
  brand: { at: 'config.vendor', param: 'vendor_id' },
  model: { at: 'config.product', param: 'product_id' },
  first: 'vendor_id',
};

/** Chooses the brand and model of the boiler or other heater that an adapter controls. */
export const HeaterRows = observer(function HeaterRows({ holder }: HolderProps) {
  const { app } = useServices();
  const { record } = holder;
  const isBoiler = isKind(record, 'boilerAdapter');
  const { command, brand, model, first } = isBoiler ? boilerSettings : productSettings;
  const chosen = chosenBoiler(record);
  const models = chosen.brand?.models ?? [];
  const none = { value: 0, label: translate('Не выбрано') };
  const all = { value: 0, label: translate('Все модели') };

  const brandId = bind(
    () => chosen.brandId,
    (id) => {
      const values = isBoiler && id !== chosen.brandId ? { [brand.at]: id, [model.at]: 0 } : { [brand.at]: id };
      const send = (params: JsonMap) => new Commands(app.oldCabinet).sendCommand(record, command, params);
      const sendBrand = () => send({ [brand.param]: id });
      const previous = (isBoiler ? chosen.modelId : chosen.brandId) ?? 0;
      void holder.changeBy(values, async () => {
        if (id === chosen.brandId) return sendBrand();
        await send({ [first]: 0 });
        // In the background, the second command could fail, which would leave the controller without a brand.
        await app.foreground.whenActive();
        return sendBrand().catch(async (failure) => {
          if (previous && failureDetails(failure)) await send({ [first]: previous });
          throw failure;
        });
      });
    },
  );
  const modelId = bind(
    () => chosen.model?.id ?? 0,
    (id) => void holder.change({ [model.at]: id }, command, { [model.param]: id }),
  );
  const text = translate('Для правильного управления котлом и точного описания его ошибок.');
  const brandTitle = isBoiler ? translate('Бренд котла') : translate('Бренд устройства');
  return (
    <>
      <OptionRow
        title={brandTitle}
        help={{ title: brandTitle, text }}
        options={[none, ...boilerBrands(record).map(({ id, name }) => ({ value: id, label: name }))]}
        bound={brandId}
        id="adapter.brand"
      />
      <OptionRow
        title={isBoiler ? translate('Модель котла') : translate('Модель устройства')}
        help={{ title: translate('Модель котла'), text }}
        options={models.length ? [none, ...models.map(({ id, name }) => ({ value: id, label: name }))] : [all]}
        bound={modelId}
        id="adapter.model"
      />
    </>
  );
});
