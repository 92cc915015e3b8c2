import { createContext, type ReactNode, useContext } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../appContext';

interface ConnectionScopeProps {
  /** Whether the system of the shown object is online. */
  isOnline: boolean;
  /** Whether the pages below show the system itself, not one of its devices or programmes. */
  isOwnSystem: boolean;
  children: ReactNode;
}

/** Which system is offline, if any: the shown one, or that of the shown object. */
const OfflineContext = createContext<'own' | 'other' | undefined>(undefined);

export function ConnectionScope({ isOnline, isOwnSystem, children }: ConnectionScopeProps) {
  return <OfflineContext value={isOnline ? undefined : isOwnSystem ? 'own' : 'other'}>{children}</OfflineContext>;
}

export interface Lockable {
  /** Disables the control while the system is offline. */
  needsConnection?: boolean;
  isDisabled?: boolean;
  /** The notice shown by a tap while disabled. */
  whyNot?: string;
}

/** Undefined while the control can be used; otherwise `explain` tells the user why not. */
export function useLock({ needsConnection, isDisabled, whyNot }: Lockable): { explain?: () => void } | undefined {
  const offline = useContext(OfflineContext);
  const { notices } = useApp();
  if (isDisabled) return whyNot ? { explain: () => notices.show({ title: whyNot, tone: 'neutral' }) } : {};
  if (!needsConnection || !offline) return undefined;
  return { explain: () => notices.show({ ...offlineText(offline), tone: 'error' }) };
}

function offlineText(system: 'own' | 'other'): { title: string; details: string } {
  return system === 'own'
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
