import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { isKind } from '../../../core/model/old/kinds';
import { ConnectionScope } from '../../../ui/rows/ConnectionScope';

/** Tells the rows inside whether the object's controller is online. */
export const RecordScope = observer(function RecordScope({ holder, children }: HolderProps & { children: ReactNode }) {
  const { record } = holder;
  return (
    <ConnectionScope isOnline={record.connectionStatus === 1} isOwnSystem={isKind(record, 'system')}>
      {children}
    </ConnectionScope>
  );
});
