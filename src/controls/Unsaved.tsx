import { observer } from 'mobx-react-lite';
import { createContext, useContext, useEffect, useInsertionEffect } from 'react';
import { translate } from '../core/texts/translate';
import { useApp } from '../ui/appContext';
import { showAlert } from '../ui/dialogs/showAlert';
import type { AppNavigator } from '../ui/navigation/navigator';
import { EntryContext, useBack, useIsShown, useNavigator } from '../ui/navigation/page';

/** Asks whether to save what has been changed; undefined when the user stays with it. */
export async function askToSave(navigator: AppNavigator, title: string): Promise<boolean | undefined> {
  const answer = await showAlert(navigator, {
    title,
    actions: [
      { id: 'unsaved.drop', label: translate('unsaved.drop') },
      { id: 'unsaved.save', label: translate('Save'), isDefault: true },
    ],
  });
  return answer === undefined ? undefined : answer === 'unsaved.save';
}

/** While there is something to save, the browser asks whoever reloads the app or closes its tab. */
export function useUnsaved(isUnsaved: () => boolean): void {
  // Other effects end while another page covers this one.
  useInsertionEffect(() => {
    const ask = (event: Event) => isUnsaved() && event.preventDefault();
    addEventListener('beforeunload', ask);
    return () => removeEventListener('beforeunload', ask);
  });
}

/** Gives false when the user stays. */
export type LeaveQuestion = () => Promise<boolean>;

/** Tells a page with tabs what to ask before it shows another one. */
export const LeaveQuestionContext = createContext<(ask: LeaveQuestion | undefined) => void>(() => {});

interface UnsavedProps {
  draft: { readonly isUnsaved: boolean };
  /** Gives why it hasn't saved, if so. */
  save: () => Promise<string | undefined>;
}

/** Stands beside a "Save": whoever leaves what isn't saved is asked first. */
export const Unsaved = observer(function Unsaved({ draft, save }: UnsavedProps) {
  const { notices } = useApp();
  const navigator = useNavigator();
  const entry = useContext(EntryContext)!;
  const isShown = useIsShown();
  useUnsaved(() => draft.isUnsaved);
  const ask = async () => {
    const wantsToSave = await askToSave(navigator, translate('unsaved.question'));
    if (!wantsToSave) return wantsToSave === false;
    const problem = await save();
    // Who has gone on meanwhile stays there, and is told by `useLateFailure`.
    if (!isShown()) return false;
    if (problem) notices.show({ title: problem, tone: 'error' });
    return !problem && navigator.top === entry;
  };
  return draft.isUnsaved && <Question ask={ask} />;
});

function Question({ ask }: { ask: LeaveQuestion }) {
  const navigator = useNavigator();
  const entry = useContext(EntryContext)!;
  const noteQuestion = useContext(LeaveQuestionContext);
  useBack(async () => {
    if (await ask()) navigator.close(entry);
  });
  useEffect(() => {
    noteQuestion(ask);
    return () => noteQuestion(undefined);
  });
  return null;
}
