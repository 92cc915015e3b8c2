import { observer } from 'mobx-react-lite';
import type { Migration } from '../../core/migration/migration';
import { Button } from '../../ui/basics/Button';
import { loadAndOpen } from '../../ui/navigation/loadAndOpen';
import { useNavigator } from '../../ui/navigation/page';
import styles from './migration.module.css';
import { moveText } from './moveText';

interface MigrationChipsProps {
  migration: Migration;
  /** Prefix of the chips' test ids. */
  id: string;
}

interface Chip {
  /** Also the name of its text. */
  name: 'move' | 'running' | 'errors';
  icon: string;
  onPress?: () => void;
}

/** Offers to move data from the old cabinet, shows that this is running, or opens its errors. */
export default observer(function MigrationChips({ migration, id }: MigrationChipsProps) {
  const navigator = useNavigator();
  const { kind, isLoaded, isOffered, isRunning, isBusy, hasErrors } = migration;
  if (!isLoaded) return null;

  // Both are lazy-loaded, since few users need them.
  const offer = () =>
    loadAndOpen(
      navigator,
      () => import('./sheets'),
      ({ offerMove }) => offerMove(navigator, migration),
    );
  const showErrors = () =>
    loadAndOpen(
      navigator,
      () => import('./moveErrors'),
      ({ showMoveErrors }) => showMoveErrors(navigator, migration),
    );
  const chips: Chip[] = [];
  if (isRunning) chips.push({ name: 'running', icon: 'qelvo-icon-rotate' });
  else {
    if (isOffered) chips.push({ name: 'move', icon: 'assets/icons/update_app.svg', onPress: () => void offer() });
    if (hasErrors) chips.push({ name: 'errors', icon: 'qci-warning-triangle', onPress: () => void showErrors() });
  }

  // The dashboard's bar has room for only one icon.
  if (kind === 'widgets')
    return chips
      .slice(0, 1)
      .map(({ name, icon, onPress }) => (
        <Button
          key={name}
          kind="round"
          icon={icon}
          label={moveText(kind, name)}
          isBusy={name === 'running'}
          isDisabled={isBusy}
          onPress={onPress}
          id={id}
        />
      ));
  // Two texts don't fit beside the title of a page.
  const isIconOnly = chips.length > 1;
  return chips.map(({ name, icon, onPress }) => (
    <Button
      key={name}
      kind={isIconOnly ? 'round' : 'pill'}
      className={styles.chip}
      // Beside the name of a table there is only room for the text.
      icon={kind === 'monitoring' && !isIconOnly ? undefined : icon}
      label={moveText(kind, name)}
      isDisabled={isBusy || !onPress}
      onPress={onPress}
      id={`${id}.migration${name === 'errors' ? '.errors' : ''}`}
    />
  ));
});
