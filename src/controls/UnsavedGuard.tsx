import { observer } from 'mobx-react-lite';
import { useContext, useInsertionEffect } from 'react';
import { translate } from '../core/texts/translate';
import { useApp } from '../ui/appContext';
import { showAlert } from '../ui/dialogs/showAlert';
import { EntryContext, useBack, useIsShown, useNavigator } from '../ui/navigation/page';
import { useConfirmLeaving } from './useConfirmLeaving';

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
  const entry = useContext(EntryContext);
  const isShown = useIsShown();
  useReloadWarning(() => draft.isUnsaved);
  const confirmLeaving = async () => {
    if (!draft.isUnsaved) return true;
    const { top } = navigator;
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
    if (top === entry && !isShown()) return false;
    if (problem) notices.show({ title: problem, tone: 'error' });
    return !draft.isUnsaved && navigator.top === top;
  };
  useConfirmLeaving(confirmLeaving);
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

function LeaveInterception({ ask }: { ask: () => Promise<boolean> }) {
  const navigator = useNavigator();
  const entry = useContext(EntryContext)!;
  useBack(async () => {
    if (await ask()) navigator.close(entry);
  });
  return null;
}
