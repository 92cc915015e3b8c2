import { observer } from 'mobx-react-lite';
import { createContext, useContext, useEffect, useInsertionEffect } from 'react';
import { translate } from '../core/texts/translate';
import { useApp } from '../ui/appContext';
import { showAlert } from '../ui/dialogs/showAlert';
import type { AppNavigator } from '../ui/navigation/navigator';
import { EntryContext, useBack, useIsShown, useNavigator } from '../ui/navigation/page';

/** Asks whether to save the changes; undefined if the user cancels. */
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

/** Makes the browser ask before a reload or a closed tab drops unsaved changes. */
export function useReloadWarning(isUnsaved: () => boolean): void {
  // Unlike other effects, this one stays active while another page covers the view.
  useInsertionEffect(() => {
    const ask = (event: Event) => isUnsaved() && event.preventDefault();
    addEventListener('beforeunload', ask);
    return () => removeEventListener('beforeunload', ask);
  });
}

/** Asks before the user leaves; false if he stays. */
export type LeaveQuestion = () => Promise<boolean>;

/** Tells a page with tabs what to ask before it switches to another tab. */
export const LeaveQuestionContext = createContext<(ask: LeaveQuestion | undefined) => void>(() => {});

interface UnsavedGuardProps {
  draft: { readonly isUnsaved: boolean };
  /** Resolves to the error message if saving failed. */
  save: () => Promise<string | undefined>;
}

/** Beside a "Save" button: asks before the user leaves with unsaved changes. */
export const UnsavedGuard = observer(function UnsavedGuard({ draft, save }: UnsavedGuardProps) {
  const { notices } = useApp();
  const navigator = useNavigator();
  const entry = useContext(EntryContext)!;
  const isShown = useIsShown();
  useReloadWarning(() => draft.isUnsaved);
  const ask = async () => {
    const wantsToSave = await askToSave(navigator, translate('unsaved.question'));
    if (!wantsToSave) return wantsToSave === false;
    const problem = await save();
    // The user has opened another page and stays there; `useFailureNotice` reports a failure.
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
