import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Loading } from '../../../core/loading';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import type { ScriptReferenceRecord } from '../../../core/model/old/records/programmes';
import { findByLocalId } from '../../../core/objects/old/findByLocalId';
import { useHub } from '../../../ui/appContext';
import { LoadedPage } from '../../../ui/frames/LoadedPage';
import { useHolder } from '../../../ui/navigation/page';

interface ReferencedScriptsProps {
  reference: ScriptReferenceRecord;
  children: (record: ObjectRecord) => ReactNode;
}

/** Loads the programme of scripts behind a reference, since lists contain only the reference. */
export const ReferencedScripts = observer(function ReferencedScripts(props: ReferencedScriptsProps) {
  const { reference, children } = props;
  const { objects } = useHub();
  const programme = useHolder(() => {
    const { systemId, targetLocalId } = reference;
    return new Loading(async () => (await findByLocalId(objects, systemId, targetLocalId)).record);
  });
  if (programme.value) return children(programme.value);
  return (
    <LoadedPage title={reference.name} source={programme}>
      {() => null}
    </LoadedPage>
  );
});
