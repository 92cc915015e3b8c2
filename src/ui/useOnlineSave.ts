import { useContext } from 'react';
import { translate } from '../core/texts/translate';
import { ConnectionContext, useApp } from './appContext';

/**
 * Guards the "Save" of a page that closes before the cloud has answered: without a connection, the user is told, and
 * the page stays open with his changes.
 */
export function useOnlineSave(save: () => void): () => void {
  const { notices } = useApp();
  const connection = useContext(ConnectionContext);
  return () => {
    if (connection.isLost) notices.show({ title: translate('No server connection'), tone: 'error' });
    else save();
  };
}
