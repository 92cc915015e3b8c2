import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { EntryContext, NavigatorContext } from './page';

interface BackButtonProps {
  label?: string;
  id?: string;
  isDisabled?: boolean;
  /** Replaces going back, and shows the button on a first page too. */
  onPress?: () => void;
}

/** The round back button. Draws nothing if there is nothing to go back to. */
export const BackButton = observer(function BackButton({
  label = translate('Back'),
  id = 'nav.back',
  isDisabled = false,
  onPress,
}: BackButtonProps) {
  const navigator = useContext(NavigatorContext);
  const entry = useContext(EntryContext);
  const canGoBack = navigator && entry && navigator.canLeave(entry);
  if (!onPress && !canGoBack) return null;
  const goBack = () => {
    if (onPress) onPress();
    else navigator?.back();
    // A quick second tap may go back another page. If a dialog has opened instead, `DoubleTapShield` catches the tap.
    if (entry?.kind === 'page' && navigator?.top?.kind === 'page') navigator.lastTap = undefined;
  };
  return <Button kind="round" icon="back" label={label} id={id} isDisabled={isDisabled} onPress={goBack} />;
});
