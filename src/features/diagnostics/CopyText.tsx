import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';

interface CopyTextProps {
  label: string;
  /** Called when the user copies. */
  getText: () => string;
  kind?: 'plain' | 'pill';
  isDisabled?: boolean;
  id?: string;
}

/** Copies a text, and shows the outcome as its label. */
export const CopyText = observer(function CopyText({ label, getText, kind = 'plain', isDisabled, id }: CopyTextProps) {
  const { platform } = useApp();
  const [outcome, setOutcome] = useState<'copied' | 'copyFailed'>();
  const copy = () => {
    platform.copyText(getText()).then(
      () => setOutcome('copied'),
      () => setOutcome('copyFailed'),
    );
  };
  return (
    <Button
      kind={kind}
      label={outcome ? translate(`diagnostics.${outcome}`) : label}
      isDisabled={isDisabled ?? false}
      onPress={copy}
      id={id}
    />
  );
});
