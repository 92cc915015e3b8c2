import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { useHolder, usePage } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Logo, LogoName } from '../../ui/theme/Logo';
import styles from './accessCode.module.css';
import { CodeEntry, type LockPurpose } from './codeEntry';
import { Keypad } from './Keypad';
import { Stages } from './Stages';

interface AccessCodePageProps {
  purpose: LockPurpose;
  /** "later" is only possible for the first code. */
  close: (result?: 'done' | 'later') => void;
}

/** The keypad that unlocks the app, and on which its code is set. */
export default observer(function AccessCodePage({ purpose, close }: AccessCodePageProps) {
  const { lock, session, notices, theme } = useApp();
  const entry = useHolder(
    () =>
      new CodeEntry(purpose, lock, {
        accepted: () => (purpose === 'unlock' ? session.unlock() : close('done')),
        failed: (failure) => notices.show({ title: translate('Error'), details: String(failure), tone: 'error' }),
      }),
  );
  useDigitKeys(entry);
  return (
    <PageFrame>
      <div className={styles.page}>
        <div className={styles.brand}>
          <Logo brand={theme.brand} width={75} height={75} />
          <LogoName brand={theme.brand} />
        </div>
        <Stages entry={entry} />
        {purpose === 'first' && (
          <Button
            kind="text"
            label={translate('Setup later')}
            id="passcode.setup_later"
            onPress={() => close('later')}
          />
        )}
        <Keypad entry={entry} onCancel={purpose === 'unlock' ? undefined : () => close()} />
      </div>
    </PageFrame>
  );
});

/** Takes digits from a keyboard, wherever the focus is. */
function useDigitKeys(entry: CodeEntry): void {
  const { isTop } = usePage();
  useEffect(() => {
    if (!isTop) return;
    const onKeyDown = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) => {
      if (ctrlKey || metaKey || altKey) return;
      if (/^\d$/.test(key)) entry.press(Number(key));
      else if (key === 'Backspace') entry.erase();
    };
    addEventListener('keydown', onKeyDown);
    return () => removeEventListener('keydown', onKeyDown);
  }, [entry, isTop]);
}
