import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Loading } from '../../core/loading';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import { parseObjectRecord } from '../../core/model/records/parse';
import type { ScriptReferenceRecord } from '../../core/model/records/programmes';
import { useApp } from '../../ui/appContext';
import { LoadedPage } from '../../ui/frames/LoadedPage';
import { useHolder } from '../../ui/navigation/page';

interface ReferencedScriptsProps {
  reference: ScriptReferenceRecord;
  children: (record: ObjectRecord) => ReactNode;
}

/** Lists name scripts only by a reference: this finds the programme itself. */
export const ReferencedScripts = observer(function ReferencedScripts(props: ReferencedScriptsProps) {
  const { reference, children } = props;
  const { oldCabinet } = useApp();
  const programme = useHolder(() => {
    const { systemId = null, targetLocalId = null } = reference;
    const params = { id_system: systemId, local_id: targetLocalId };
    return new Loading(async () =>
      parseObjectRecord(await oldCabinet.legacyRequest('objects/get_object_by_local_id', { params, quiet: true })),
    );
  });
  if (programme.value) return children(programme.value);
  return (
    <LoadedPage title={reference.name} answer={programme}>
      {() => null}
    </LoadedPage>
  );
});
