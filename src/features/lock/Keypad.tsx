import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { showAlert } from '../../ui/dialogs/showAlert';
import { useNavigator } from '../../ui/navigation/page';
import styles from './accessCode.module.css';
import type { CodeEntry } from './codeEntry';
import { KeyIcon } from './KeyIcon';

interface KeypadProps {
  entry: CodeEntry;
  /** Undefined if the lock can't be cancelled. */
  onCancel?: () => void;
}

export function Keypad({ entry, onCancel }: KeypadProps) {
  return (
    <div className={styles.keypad}>
      {[1, 2, 3, 4, 5, 6, 7, 8, 9].map((digit) => (
        <Digit key={digit} digit={digit} entry={entry} />
      ))}
      <LeftKey entry={entry} onCancel={onCancel} />
      <Digit digit={0} entry={entry} />
      <RightKey entry={entry} onCancel={onCancel} />
    </div>
  );
}

function Digit({ digit, entry }: { digit: number; entry: CodeEntry }) {
  return (
    <Key id={`passcode.${digit}`} onPress={() => entry.press(digit)}>
      {digit}
    </Key>
  );
}

const LeftKey = observer(function LeftKey({ entry, onCancel }: KeypadProps) {
  const { session } = useApp();
  const navigator = useNavigator();
  if (!entry.asksForStoredCode) return <CancelKey onCancel={onCancel} />;

  const offerExit = async () => {
    const choice = await showAlert(navigator, {
      title: translate('Code forgotten?'),
      text: translate('Code_forgotten_hint'),
      actions: [
        { id: 'cancel', label: translate('Cancel'), isDefault: true },
        { id: 'exit', label: translate('Exit account'), isDestructive: true },
      ],
    });
    if (choice === 'exit') await session.signOut('user');
  };
  return (
    <Key id="passcode.forgotten" isText onPress={() => void offerExit()}>
      {translate('Code forgotten')}
    </Key>
  );
});

const RightKey = observer(function RightKey({ entry, onCancel }: KeypadProps) {
  if (entry.canErase)
    return (
      <Key id="passcode.erase" label={translate('Delete')} isText onPress={() => entry.erase()}>
        <KeyIcon name="erase" size={20} />
      </Key>
    );
  if (entry.biometrics)
    return (
      <Key id="passcode.biometrics" label={translate('Biometrics')} isText onPress={() => void entry.askBiometrics()}>
        <KeyIcon name={entry.biometrics} size={35} />
      </Key>
    );
  return <CancelKey onCancel={onCancel} />;
});

const CancelKey = observer(function CancelKey({ onCancel }: { onCancel?: () => void }) {
  if (!onCancel) return <span />;
  return (
    <Key id="passcode.cancel" isText onPress={onCancel}>
      {translate('Cancel')}
    </Key>
  );
});

interface KeyProps {
  id: string;
  label?: string;
  isText?: boolean;
  onPress: () => void;
  children: ReactNode;
}

/** Reacts when a press starts, since presses overlap in fast typing. */
function Key({ id, label, isText, onPress, children }: KeyProps) {
  return (
    <Button
      className={styles.key!}
      data-text={isText || undefined}
      aria-label={label}
      data-testid={id}
      onPressStart={onPress}
    >
      {children}
    </Button>
  );
}
