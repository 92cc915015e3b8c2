import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import type { Scripts } from '../../../core/objects/old/scripts';
import { translate } from '../../../core/texts/translate';
import { Icon } from '../../../ui/icons/Icon';
import { useLock } from '../../../ui/rows/ConnectionScope';
import styles from './scripts.module.css';

/** The button that activates a script. It is green while the script is active. */
export const ActivateButton = observer(function ActivateButton({ scripts, id }: { scripts: Scripts; id: string }) {
  const lock = useLock({ needsConnection: true });
  return (
    <Button
      className={styles.activate!}
      aria-label={`${translate('Make active')}: ${scripts.find(id)?.title ?? ''}`}
      aria-pressed={scripts.active?.id === id}
      onPress={() => (lock ? lock.explain?.() : scripts.activate(id))}
      data-testid={`script.${id}.activate`}
    >
      <Icon name="qelvo-icon-power-off" size={32} />
    </Button>
  );
});
