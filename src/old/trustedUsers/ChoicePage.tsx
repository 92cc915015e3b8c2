import { type ReactNode, useState } from 'react';
import { tellRefusal } from '../../core/api/tellRefusal';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';

interface ChoicePageProps {
  title: string;
  /** Gives what is ticked its access. While the cloud refuses, the page stays with all that was ticked. */
  save: () => Promise<void>;
  children: ReactNode;
}

/** Rows to tick, and the button that takes them. */
export function ChoicePage({ title, save, children }: ChoicePageProps) {
  const { notices } = useApp();
  const [isBusy, setBusy] = useState(false);
  const press = async () => {
    setBusy(true);
    await save().catch((failure: unknown) => tellRefusal(notices, failure));
    setBusy(false);
  };
  const button = (
    <Button kind="text" label={translate('Save')} isBusy={isBusy} onPress={() => void press()} id="editor.save" />
  );
  return <PageFrame bar={<TitleBar title={title} action={button} />}>{children}</PageFrame>;
}
