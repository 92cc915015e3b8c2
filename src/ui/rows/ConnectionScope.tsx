import { createContext, type ReactNode, useContext } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../appContext';

interface Connection {
  /** Whether the system of the object on show can be reached. */
  isOnline: boolean;
  /** The pages below show the system itself, not one of its devices or programmes. */
  isOwnSystem: boolean;
}

const ConnectionContext = createContext<Connection>({ isOnline: true, isOwnSystem: false });

export function ConnectionScope({ isOnline, isOwnSystem, children }: Connection & { children: ReactNode }) {
  return <ConnectionContext value={{ isOnline, isOwnSystem }}>{children}</ConnectionContext>;
}

export interface Lockable {
  /** Can't be used while the system is offline. */
  needsConnection?: boolean;
  isDisabled?: boolean;
  /** What a tap on the disabled row says. */
  whyNot?: string;
}

/** Undefined while the row can be used; else tells the user why it can't. */
export function useLock({ needsConnection, isDisabled, whyNot }: Lockable): { explain?: () => void } | undefined {
  const { isOnline, isOwnSystem } = useContext(ConnectionContext);
  const { notices } = useApp();
  if (isDisabled) return whyNot ? { explain: () => notices.show({ title: whyNot, tone: 'neutral' }) } : {};
  if (!needsConnection || isOnline) return undefined;
  return { explain: () => notices.show({ ...offlineText(isOwnSystem), tone: 'error' }) };
}

function offlineText(isOwnSystem: boolean): { title: string; details: string } {
  return isOwnSystem
    ? {
        title: translate('This system has lost its connection to the cabinet.'),
        details: translate('All settings will be available again as soon as it is back online.'),
      }
    : {
        title: translate('The system of this object is offline'),
        details: translate(
          'The system that this device or programme belongs to has lost its connection to the cabinet. All settings will be available again as soon as it is back online.',
        ),
      };
}
