import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { ServerFailure } from '../../../core/api/errors';
import { bind } from '../../../core/bound';
import { Loading } from '../../../core/loading';
import { usesBoilerCatalog } from '../../../core/model/old/adapterBoilers';
import { controllerGenerationOf, controllerModelCode } from '../../../core/model/old/controller';
import { kindCodeOf } from '../../../core/model/old/kinds';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import { findByLocalId } from '../../../core/objects/old/findByLocalId';
import { translate } from '../../../core/texts/translate';
import { useHub } from '../../../ui/appContext';
import { useHolder } from '../../../ui/navigation/page';
import { HeaterRows } from '../parts/HeaterRows';
import { KnownBoilerRows } from '../parts/KnownBoilerRows';
import { NamedRow } from '../parts/NamedRow';
import { bindNumber } from './setting';

const newestControllerModel = 0x70;

/** Chooses the boiler that the adapter controls. Some controllers keep this setting themselves. */
export const BoilerRows = observer(function BoilerRows({ holder }: HolderProps) {
  const { record } = holder;
  if (controllerModelCode(record) === newestControllerModel) return <ControllerBoilerRows holder={holder} />;
  if (controllerGenerationOf(record) === 'Nova') return null;
  return usesBoilerCatalog(record) ? <HeaterRows holder={holder} /> : <ModelRow holder={holder} />;
});

/** The only kind of controller with a list of boilers of its own. */
const kindWithBoilers = 14727;
const controllerLocalId = 0;

const ControllerBoilerRows = observer(function ControllerBoilerRows({ holder }: HolderProps) {
  const { objects } = useHub();
  const { controllerLoad } = useHolder(() => {
    const controllerLoad = new Loading(() => findByLocalId(objects, holder.record.systemId, controllerLocalId));
    return { controllerLoad, open: () => void controllerLoad.load(), close: () => controllerLoad.close() };
  });
  const { askedAt } = holder;
  useEffect(() => {
    // Repeats the request with the adapter's next snapshot, unless the cloud has refused it.
    if (controllerLoad.state === 'failed' && !(controllerLoad.error instanceof ServerFailure))
      void controllerLoad.load();
  }, [controllerLoad, askedAt]);
  const controller = controllerLoad.value;
  if (!controller || kindCodeOf(controller.record) !== kindWithBoilers) return null;
  return <KnownBoilerRows holder={controller} />;
});

/** Older adapters have only a boiler model, without a brand. */
const ModelRow = observer(function ModelRow({ holder }: HolderProps) {
  const { record } = holder;
  const models = record instanceof BoilerAdapterRecord ? record.allowedModels : [];
  const title = translate('Boiler model');
  const text = translate('Для правильного управления котлом и точного описания его ошибок.');
  const { value, set } = bindNumber(holder, 'boiler_model');
  return (
    <NamedRow title={title} help={{ title, text }} names={models} bound={bind(() => value, set)} id="adapter.model" />
  );
});
