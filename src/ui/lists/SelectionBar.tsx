import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { Spinner } from '../basics/Spinner';
import { type MenuEntry, PopupMenu } from '../choices/PopupMenu';
import { Icon } from '../icons/Icon';
import { useFailureNotice } from '../useFailureNotice';
import type { Selection } from './selection';
import styles from './SelectionBar.module.css';

export interface SelectionAction {
  id: string;
  label: string;
  icon: string;
  /** For an action that isn't possible with all selected rows. */
  isDisabled?: boolean;
  /** Makes the button red. */
  isDestructive?: boolean;
  onPress: () => void;
}

interface SelectionBarProps {
  selection: Pick<Selection<{ id: number | string }>, 'items' | 'isBusy' | 'error'>;
  actions: readonly SelectionAction[];
  /** The entries of the menu "More". */
  menuEntries?: readonly MenuEntry[];
  /** Content before the actions. */
  children?: ReactNode;
  /** Content below the actions. */
  below?: ReactNode;
}

/** The actions for the selected rows of a list. */
export const SelectionBar = observer(function SelectionBar(props: SelectionBarProps) {
  const { selection, actions, menuEntries = [], children, below } = props;
  const { items, isBusy, error } = selection;
  useFailureNotice(
    () => selection.isBusy,
    () => selection.error,
  );
  const drawButton = ({ id, label, icon, isDestructive, onPress }: SelectionAction, isDisabled: boolean) => (
    <Button
      key={id}
      className={styles.action!}
      isDisabled={isDisabled}
      onPress={onPress}
      data-destructive={isDestructive || undefined}
      data-testid={id}
    >
      <Icon name={icon} size={17} />
      <span>{label}</span>
    </Button>
  );
  const menuAction = {
    id: 'lists.batch.more.trigger',
    label: translate('More'),
    icon: 'assets/icons/more.svg',
    onPress: () => {},
  };
  return (
    <div className={styles.bar}>
      <div className={styles.panel}>
        {children && <div className={styles.first}>{children}</div>}
        {actions.map((action) => drawButton(action, isBusy || !items.length || !!action.isDisabled))}
        {menuEntries.length > 0 && (
          <PopupMenu button={drawButton(menuAction, isBusy)} label={menuAction.label} groups={[menuEntries]} />
        )}
      </div>
      {below}
      {isBusy && <Spinner />}
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
    </div>
  );
});
