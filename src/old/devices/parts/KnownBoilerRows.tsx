import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import {
  chosenControllerBoiler,
  type ControllerBoiler,
  controllerBoilers,
} from '../../../core/model/old/adapterBoilers';
import { translate } from '../../../core/texts/translate';
import { OptionRow } from '../../../ui/rows/OptionRow';

/** Chooses the boiler that a controller runs, from the controller's own list. */
export const KnownBoilerRows = observer(function KnownBoilerRows({ holder }: HolderProps) {
  const { brand, model, models } = chosenControllerBoiler(holder.record);
  const row = (title: string, key: 'brand' | 'model', value: string | undefined, boilers: ControllerBoiler[]) => {
    const names = [...new Set(boilers.map((boiler) => boiler[key]))];
    const setBoiler = (name: string) => {
      // Choosing the current brand again must not change the model.
      if (name === value) return;
      const boiler = boilers.find((boiler) => boiler[key] === name);
      if (!boiler) return;
      const codes = [...boiler.codes];
      void holder.change({ 'config.cfg_boiler': codes }, 'send_parameters_to_3x_system', { cfg_boiler: codes });
    };
    return (
      <OptionRow
        title={title}
        options={names.map((name) => ({ value: name, label: name }))}
        bound={{ value, isBusy: false, isEnabled: names.length > 0, set: setBoiler }}
        id={`adapter.${key}`}
      />
    );
  };
  return (
    <>
      {row(translate('Бренд котла'), 'brand', brand, controllerBoilers(holder.record))}
      {row(translate('Модель котла'), 'model', model, models)}
    </>
  );
});
