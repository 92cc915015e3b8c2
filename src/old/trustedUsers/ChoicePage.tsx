import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { showRefusal } from '../../core/api/showRefusal';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useTaskRunner } from '../../ui/useTaskRunner';

interface ChoicePageProps {
  title: string;
  /** Saves the ticked rows. After a refusal, the page stays open, with the rows still ticked. */
  save: () => Promise<void>;
  children: ReactNode;
}

/** A page with rows to tick, and a button that saves them. */
export const ChoicePage = observer(function ChoicePage({ title, save, children }: ChoicePageProps) {
  const { notices } = useApp();
  const { isBusy, run } = useTaskRunner((failure) => showRefusal(notices, failure));
  const saveButton = (
    <Button kind="text" label={translate('Save')} isBusy={isBusy} onPress={() => void run(save)} id="editor.save" />
  );
  return <PageFrame bar={<TitleBar title={title} action={saveButton} />}>{children}</PageFrame>;
});
