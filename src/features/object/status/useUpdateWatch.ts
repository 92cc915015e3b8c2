import { reaction } from 'mobx';
import { useEffect } from 'react';
import { syncing, updating } from '../../../core/model/systemStatus';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { useApp } from '../../../ui/appContext';

/** Online, or about to be. */
const back = [3, syncing];

/** Tells when a controller comes back from an update that the page has seen running. */
export function useUpdateWatch(object: CloudObject | undefined): void {
  const { notices } = useApp();
  useEffect(() => {
    if (!object?.isSystem) return undefined;
    return reaction(
      () => object.storedValueAt('state.status'),
      (status, before) => {
        if (before === updating && back.includes(Number(status)))
          notices.show({ title: catalogText('app.systemUpdated'), tone: 'success' });
      },
    );
  }, [object, notices]);
}
