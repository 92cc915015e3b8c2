import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { BackButton } from '../navigation/BackButton';
import type { AppNavigator } from '../navigation/navigator';
import { useBack } from '../navigation/page';
import { useTaskRunner } from '../useTaskRunner';
import styles from './confirm.module.css';
import { ContentCard } from './ContentCard';
import { TitleBar } from './TitleBar';

export interface Confirmation {
  /** The subject of the question, above the card. */
  caption?: string;
  title: string;
  message?: string;
  confirmText: string;
  isDestructive?: boolean;
  /** The prefix of the buttons' test ids, as in "service.cancel" and "service.confirm". */
  id?: string;
  run: () => Promise<void>;
  /** Returns the message to show if `run` fails. */
  errorText: (error: unknown) => string;
}

const ConfirmationSheet = observer(function ConfirmationSheet(
  props: Confirmation & { close: (isDone?: boolean) => void },
) {
  const { caption, title, message, confirmText, isDestructive, id = 'service', run, errorText, close } = props;
  const { isBusy, error, run: startWork } = useTaskRunner(errorText, confirmText);

  const cancel = () => {
    if (!isBusy) close(false);
  };
  useBack(cancel);

  const backButton = <BackButton id={`${id}.back`} isDisabled={isBusy} onPress={cancel} />;
  return (
    <>
      <TitleBar title={translate('Confirmations')} leading={backButton} />
      {caption && <p className={styles.caption}>{caption}</p>}
      <ContentCard>
        <div className={styles.question}>
          <h2 className={styles.title}>{title}</h2>
          {message?.trim() && <p className={styles.message}>{message}</p>}
          {error && (
            <p className={styles.error} role="alert">
              {error}
            </p>
          )}
          <div className={styles.buttons}>
            <Button kind="plain" label={translate('Cancel')} isDisabled={isBusy} onPress={cancel} id={`${id}.cancel`} />
            <Button
              kind={isDestructive ? 'danger' : 'main'}
              label={confirmText}
              isBusy={isBusy}
              onPress={() => void startWork(run, () => close(true))}
              id={`${id}.confirm`}
            />
          </div>
        </div>
      </ContentCard>
    </>
  );
});

/** Asks, then runs the work and stays open until it succeeds. Resolves with whether it did. */
export async function confirm(navigator: AppNavigator, confirmation: Confirmation): Promise<boolean> {
  return (await navigator.sheet(ConfirmationSheet, confirmation, { title: confirmation.title })) ?? false;
}
