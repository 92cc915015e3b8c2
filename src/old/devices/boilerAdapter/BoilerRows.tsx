import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { bind } from '../../../core/bound';
import { Loading } from '../../../core/loading';
import { usesBoilerCatalog } from '../../../core/model/adapterBoilers';
import { controllerGenerationOf, controllerModelCode } from '../../../core/model/controller';
import { kindCodeOf } from '../../../core/model/kinds';
import { BoilerAdapterRecord } from '../../../core/model/records/devices';
import { findByLocalId } from '../../../core/objects/findByLocalId';
import { translate } from '../../../core/texts/translate';
import { useHub } from '../../../ui/appContext';
import { useHolder } from '../../../ui/navigation/page';
import { OptionRow } from '../../../ui/rows/OptionRow';
import { HeaterRows } from '../parts/HeaterRows';
import { KnownBoilerRows } from '../parts/KnownBoilerRows';
import { bindNumber } from './setting';

const [newestModel, kindWithBoilers] = [0x70, 14727];

/** Chooses the boiler that the adapter controls. Some controllers keep this setting themselves. */
export const BoilerRows = observer(function BoilerRows({ holder }: HolderProps) {
  const { record } = holder;
  if (controllerModelCode(record) === newestModel) return <ControllerBoilerRows holder={holder} />;
  if (controllerGenerationOf(record) === 'Nova') return null;
  return usesBoilerCatalog(record) ? <HeaterRows holder={holder} /> : <ModelRow holder={holder} />;
});

const ControllerBoilerRows = observer(function ControllerBoilerRows({ holder }: HolderProps) {
  const { objects } = useHub();
  const controller = useHolder(() => {
    const answer = new Loading(async () => {
      const found = await findByLocalId(objects, holder.record.systemId, 0);
      return kindCodeOf(found.record) === kindWithBoilers ? found : undefined;
    });
    return { answer, open: () => void answer.load(), close: () => answer.close() };
  }).answer.value;
  return controller ? <KnownBoilerRows holder={controller} /> : null;
});

/** Older adapters have only a boiler model, without a brand. */
const ModelRow = observer(function ModelRow({ holder }: HolderProps) {
  const { record } = holder;
  const models = record instanceof BoilerAdapterRecord ? [...record.allowedModels] : [];
  const title = translate('Boiler model');
  const text = translate('Для правильного управления котлом и точного описания его ошибок.');
  const { value, set } = bindNumber(holder, 'boiler_model');
  return (
    <OptionRow
      title={title}
      help={{ title, text }}
      options={models.map(([id, name]) => ({ value: id, label: name }))}
      bound={bind(() => value, set)}
      id="adapter.model"
    />
  );
});
