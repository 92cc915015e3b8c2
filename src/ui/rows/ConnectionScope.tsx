import { createContext, type ReactNode, useContext } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../appContext';

interface ConnectionScopeProps {
  /** Whether the system of the object on show can be reached. */
  isOnline: boolean;
  /** The pages below show the system itself, not one of its devices or programmes. */
  isOwnSystem: boolean;
  children: ReactNode;
}

/** Which system can't be reached: the one on show, or that of the object on show. */
const OfflineContext = createContext<'own' | 'other' | undefined>(undefined);

export function ConnectionScope({ isOnline, isOwnSystem, children }: ConnectionScopeProps) {
  return <OfflineContext value={isOnline ? undefined : isOwnSystem ? 'own' : 'other'}>{children}</OfflineContext>;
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
