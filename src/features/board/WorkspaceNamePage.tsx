import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useConfirmLeaving } from '../../controls/useConfirmLeaving';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TextField } from '../../ui/fields/TextField';
import { ContentCard } from '../../ui/frames/ContentCard';
import { TitleBar } from '../../ui/frames/TitleBar';
import { BackButton } from '../../ui/navigation/BackButton';
import { useBack } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { useTaskRunner } from '../../ui/useTaskRunner';
import styles from './WorkspaceNamePage.module.css';

interface WorkspaceNamePageProps {
  /** The current name; without it, the page creates a new workspace. */
  name?: string;
  onSave: (name: string) => Promise<void>;
  close: () => void;
}

/** Asks for a workspace's name. Leaving the page saves a changed name, but creates no workspace. */
export default observer(function WorkspaceNamePage(props: WorkspaceNamePageProps) {
  const { name: oldName = '', onSave, close } = props;
  const isNew = props.name === undefined;
  const id = isNew ? 'workspace.create' : 'workspace.rename';
  const { access } = useApp();
  const [text, setText] = useState(oldName);
  const [isMissing, setMissing] = useState(false);
  const saving = useTaskRunner(
    (failure) =>
      `${translate(isNew ? 'WorkspaceCreateError' : 'WorkspaceRenameError')}\n${access.failureText(failure)}`,
  );
  const { isBusy } = saving;
  const error = isMissing ? translate('WorkspaceNameRequired') : saving.error;

  const save = async () => {
    const name = text.trim();
    if (isBusy) return;
    if (!name) return setMissing(true);
    if (!isNew && name === oldName.trim()) return close();
    await saving.run(() => onSave(name), close);
  };
  const leave = () => {
    if (isBusy) return;
    // Going back after an error discards the name.
    if (isNew || error) close();
    else void save();
  };
  useBack(leave);
  useConfirmLeaving(async () => {
    if (!isNew && !error) void save();
    return true;
  });
  const leaveByKey = useEffectEvent(leave);
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => event.key === 'Escape' && !event.defaultPrevented && leaveByKey();
    addEventListener('keydown', onKey);
    return () => removeEventListener('keydown', onKey);
  }, []);

  return (
    <PageFrame
      bar={
        <TitleBar
          title={translate(isNew ? 'WorkspaceNew' : 'WorkspaceRename')}
          leading={<BackButton id={`${id}.back`} isDisabled={isBusy} onPress={leave} />}
        />
      }
    >
      <ContentCard>
        <div className={styles.form}>
          <TextField
            label={translate('Workspace')}
            placeholder={translate('Workspace')}
            value={text}
            onChange={(value) => {
              setText(value);
              setMissing(false);
              saving.forget();
            }}
            onFocus={({ target }) => target.select()}
            onEnter={() => void save()}
            error={error}
            isDisabled={isBusy}
            enterKeyHint="done"
            autoFocus
            id={`${id}.name`}
          />
          {isNew ? (
            <Button
              label={translate('WorkspaceCreate')}
              isBusy={isBusy}
              onPress={() => void save()}
              id={`${id}.confirm`}
            />
          ) : (
            isBusy && <ProgressLine isBusy />
          )}
        </div>
      </ContentCard>
    </PageFrame>
  );
});
