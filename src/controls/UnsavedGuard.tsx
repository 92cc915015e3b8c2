import { observer } from 'mobx-react-lite';
import { createContext, useContext, useEffect, useInsertionEffect } from 'react';
import { translate } from '../core/texts/translate';
import { useApp } from '../ui/appContext';
import { showAlert } from '../ui/dialogs/showAlert';
import { EntryContext, useBack, useIsShown, useNavigator } from '../ui/navigation/page';

/** Asks before the user leaves; false if he stays. */
export type LeaveQuestion = () => Promise<boolean>;

/** Tells a page with tabs what to ask before it switches to another tab. */
export const LeaveQuestionContext = createContext<(ask: LeaveQuestion | undefined) => void>(() => {});

interface UnsavedGuardProps {
  draft: { readonly isUnsaved: boolean };
  /** Saves the draft, and may close its page. Resolves to the error message, unless the user has been told. */
  save: () => Promise<string | void>;
  question?: string;
}

/** Beside a "Save" button: asks before the user leaves with unsaved changes. */
export const UnsavedGuard = observer(function UnsavedGuard({ draft, save, question }: UnsavedGuardProps) {
  const { notices } = useApp();
  const navigator = useNavigator();
  const entry = useContext(EntryContext)!;
  const isShown = useIsShown();
  useReloadWarning(() => draft.isUnsaved);
  const confirmLeaving = async () => {
    const answer = await showAlert(navigator, {
      title: question ?? translate('unsaved.question'),
      actions: [
        { id: 'unsaved.drop', label: translate('unsaved.drop') },
        { id: 'unsaved.save', label: translate('Save'), isDefault: true },
      ],
    });
    if (answer !== 'unsaved.save') return answer === 'unsaved.drop';
    const problem = await save();
    // The page is closed, or the user has opened another one and stays there.
    if (!isShown()) return false;
    if (problem) notices.show({ title: problem, tone: 'error' });
    return !draft.isUnsaved && navigator.top === entry;
  };
  return draft.isUnsaved && <LeaveInterception ask={confirmLeaving} />;
});

/** Makes the browser ask before a reload or a closed tab drops unsaved changes. */
function useReloadWarning(isUnsaved: () => boolean): void {
  // Unlike other effects, this one stays active while another page covers the view.
  useInsertionEffect(() => {
    const warn = (event: Event) => isUnsaved() && event.preventDefault();
    addEventListener('beforeunload', warn);
    return () => removeEventListener('beforeunload', warn);
  });
}

function LeaveInterception({ ask }: { ask: LeaveQuestion }) {
  const navigator = useNavigator();
  const entry = useContext(EntryContext)!;
  const setLeaveQuestion = useContext(LeaveQuestionContext);
  useBack(async () => {
    if (await ask()) navigator.close(entry);
  });
  useEffect(() => {
    setLeaveQuestion(ask);
    return () => setLeaveQuestion(undefined);
  });
  return null;
}
