import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { showRefusal } from '../../core/api/showRefusal';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useTaskRunner } from '../../ui/useTaskRunner';
import styles from './trustedUsers.module.css';

interface ChoicePageProps {
  title: string;
  /** Saves the ticked rows. After a refusal, the page stays open, with the rows still ticked. */
  save: () => Promise<void>;
  children: ReactNode;
}

/** A page with rows to tick, and a button that saves them. */
export const ChoicePage = observer(function ChoicePage({ title, save, children }: ChoicePageProps) {
  const { notices, foreground } = useApp();
  const { isBusy, run } = useTaskRunner((failure) => showRefusal(notices, failure));
  const saveToEnd = () => {
    // The save can take several requests, which are sent even if the app goes to the background.
    const endWork = foreground.keepActive();
    return save().finally(endWork);
  };
  const saveButton = (
    <Button
      kind="text"
      label={translate('Save')}
      isBusy={isBusy}
      onPress={() => void run(saveToEnd)}
      id="editor.save"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={title} action={saveButton} />}>
      <div className={styles.page} inert={isBusy}>
        {children}
      </div>
    </PageFrame>
  );
});
