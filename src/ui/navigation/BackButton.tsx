import { mdiChevronLeft } from '@mdi/js';
import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { Button } from 'react-aria-components';
import { translate } from '../../core/texts/translate';
import { EntryContext, NavigatorContext } from './page';
import styles from './navigation.module.css';

interface BackButtonProps {
  label?: string;
  id?: string;
  isDisabled?: boolean;
  /** Instead of going back; the button then shows on a first page too. */
  onPress?: () => void;
}

/** The round back control. It draws nothing where there is nothing to go back to. */
export const BackButton = observer(function BackButton({
  label = translate('Back'),
  id = 'nav.back',
  isDisabled,
  onPress,
}: BackButtonProps) {
  const navigator = useContext(NavigatorContext);
  const entry = useContext(EntryContext);
  if (!onPress && !(navigator && entry && navigator.canLeave(entry))) return null;
  return (
    <Button
      className={styles.back!}
      aria-label={label}
      data-testid={id}
      isDisabled={isDisabled ?? false}
      onPress={onPress ?? (() => navigator?.back())}
    >
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d={mdiChevronLeft} />
      </svg>
    </Button>
  );
});
