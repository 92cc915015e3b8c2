import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { bind } from '../../../core/bound';
import { Loading } from '../../../core/loading';
import { usesBoilerCatalog } from '../../../core/model/adapterBoilers';
import { controllerGenerationOf, controllerModelCode } from '../../../core/model/controller';
import { kindCodeOf } from '../../../core/model/kinds';
import { BoilerAdapterRecord } from '../../../core/model/records/devices';
import { parseObjectRecord } from '../../../core/model/records/parse';
import { holderOf } from '../../../core/objects/objectHolder';
import { translate } from '../../../core/texts/translate';
import { useHolder } from '../../../ui/navigation/page';
import { OptionRow } from '../../../ui/rows/OptionRow';
import { useServices } from '../../../ui/services';
import { HeaterRows } from '../parts/HeaterRows';
import { KnownBoilerRows } from '../parts/KnownBoilerRows';
import { bindNumber } from './setting';

const [newestModel, knowingKind] = [0x70, 14727];

/** Which boiler the adapter drives. Some controllers know that by themselves. */
export const BoilerRows = observer(function BoilerRows({ holder }: HolderProps) {
  const { record } = holder;
  if (controllerModelCode(record) === newestModel) return <ControllerBoilerRows holder={holder} />;
  if (controllerGenerationOf(record) === 'Nova') return null;
  return usesBoilerCatalog(record) ? <HeaterRows holder={holder} /> : <ModelRow holder={holder} />;
});

const ControllerBoilerRows = observer(function ControllerBoilerRows({ holder }: HolderProps) {
  const { app, hub } = useServices();
  const controller = useHolder(() => {
    const answer = new Loading(async () => {
      const askedAt = performance.now();
      const params = { id_system: holder.record.systemId ?? null, local_id: 0 };
      const request = app.oldCabinet.legacyRequest('objects/get_object_by_local_id', { params, quiet: true });
      const record = parseObjectRecord(await request);
      if (kindCodeOf(record) !== knowingKind) return undefined;
      const found = holderOf(hub.objects, record);
      found.take(record.json, askedAt);
      return found;
    });
    return { answer, open: () => void answer.load(), close: () => answer.close() };
  }).answer.value;
  return controller ? <KnownBoilerRows holder={controller} /> : null;
});

/** Older adapters know a boiler by its model alone. */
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
