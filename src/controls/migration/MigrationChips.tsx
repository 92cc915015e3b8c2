import { observer } from 'mobx-react-lite';
import type { Migration } from '../../core/migration/migration';
import { Button } from '../../ui/basics/Button';
import { useNavigator } from '../../ui/navigation/page';
import { moveText } from './moveText';

interface MigrationChipsProps {
  migration: Migration;
  /** Prefix of the chips' test ids. */
  id: string;
}

/** Offers to move data from the old cabinet, shows that this is running, or opens its errors. */
export default observer(function MigrationChips({ migration, id }: MigrationChipsProps) {
  const navigator = useNavigator();
  const { kind, isLoaded, isOffered, isRunning, isBusy, hasErrors } = migration;
  if (!isLoaded) return null;

  // The dashboard's bar has room for only one icon.
  const isIcon = kind === 'widgets';
  const chip = (name: 'move' | 'running' | 'errors', icon: string, onPress?: () => void) => (
    <Button
      kind={isIcon ? 'round' : 'pill'}
      icon={isIcon ? icon : undefined}
      label={moveText(kind, name)}
      isBusy={isIcon && name === 'running'}
      isDisabled={isBusy || (!onPress && !isIcon)}
      onPress={onPress}
      id={isIcon ? id : `${id}.migration${name === 'errors' ? '.errors' : ''}`}
    />
  );
  if (isRunning) return chip('running', 'qelvo-icon-rotate');

  // Both are lazy-loaded, since few users need them.
  const offer = async () => (await import('./sheets')).offerMove(navigator, migration);
  const showErrors = async () => (await import('./moveErrors')).showMoveErrors(navigator, migration);
  return (
    <>
      {isOffered && chip('move', 'assets/icons/update_app.svg', () => void offer())}
      {hasErrors && !(isIcon && isOffered) && chip('errors', 'qci-warning-triangle', () => void showErrors())}
    </>
  );
});
