import { autorun } from 'mobx';
import { useEffect } from 'react';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { holderOfNestedObject, type ObjectHolder } from '../../../core/objects/old/objectHolder';
import { useHub } from '../../../ui/appContext';

/** Passes the objects within each new copy of `container` on to their own holders. */
export function useParts(container: ObjectHolder, partsOf: (record: ObjectRecord) => readonly ObjectRecord[]): void {
  const { objects } = useHub();
  useEffect(() => {
    const applyParts = () => {
      for (const { id, json } of partsOf(container.record))
        if (id >= 0) holderOfNestedObject(objects, json, container.askedAt);
    };
    return autorun(applyParts);
  }, [objects, container, partsOf]);
}
