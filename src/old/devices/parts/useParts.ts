import { autorun } from 'mobx';
import { useEffect } from 'react';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { holderOfNestedObject, type ObjectHolder } from '../../../core/objects/objectHolder';
import { useHub } from '../../../ui/appContext';

/** Passes the objects within each new copy of `whole` on to their own holders. */
export function useParts(whole: ObjectHolder, partsOf: (record: ObjectRecord) => readonly ObjectRecord[]): void {
  const { objects } = useHub();
  useEffect(() => {
    const handOut = () => {
      for (const { id, json } of partsOf(whole.record)) if (id >= 0) holderOfNestedObject(objects, json, whole.askedAt);
    };
    return autorun(handOut);
  }, [objects, whole, partsOf]);
}
