import { reaction } from 'mobx';
import { useEffect } from 'react';
import { connected, syncing, updating } from '../../../core/model/systemStatus';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { useApp } from '../../../ui/appContext';

/** The statuses of a controller that is online, or about to be. */
const onlineStatuses = [connected, syncing];

/** Notifies the user when the shown controller is back from an update. */
export function useUpdateWatch(object: CloudObject | undefined): void {
  const { notices } = useApp();
  useEffect(() => {
    if (!object?.isSystem) return undefined;
    return reaction(
      () => object.storedValueAt('state.status'),
      (status, previousStatus) => {
        if (previousStatus === updating && onlineStatuses.includes(Number(status)))
          notices.show({ title: catalogText('app.systemUpdated'), tone: 'success' });
      },
    );
  }, [object, notices]);
}
