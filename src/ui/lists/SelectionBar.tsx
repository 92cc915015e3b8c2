import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { Spinner } from '../basics/Spinner';
import { type MenuEntry, PopupMenu } from '../choices/PopupMenu';
import { Icon } from '../icons/Icon';
import { useLateFailure } from '../useLateFailure';
import type { Selection } from './selection';
import styles from './SelectionBar.module.css';

export interface SelectionAction {
  id: string;
  label: string;
  icon: string;
  /** For what can't be done with all that is ticked. */
  isDisabled?: boolean;
  onPress: () => void;
}

interface SelectionBarProps {
  selection: Pick<Selection<{ id: number | string }>, 'items' | 'isBusy' | 'error'>;
  actions: readonly SelectionAction[];
  /** What stands in the menu "More". */
  more?: readonly MenuEntry[];
  /** Stands before the actions. */
  children?: ReactNode;
}

/** What can be done with the ticked rows of a list. */
export const SelectionBar = observer(function SelectionBar(props: SelectionBarProps) {
  const { selection, actions, more = [], children } = props;
  const { items, isBusy, error } = selection;
  useLateFailure(
    () => selection.isBusy,
    () => selection.error,
  );
  const button = ({ id, label, icon, onPress }: SelectionAction, isDisabled: boolean) => (
    <Button key={id} className={styles.action!} isDisabled={isDisabled} onPress={onPress} data-testid={id}>
      <Icon name={icon} size={18} />
      <span>{label}</span>
    </Button>
  );
  const trigger = {
    id: 'lists.batch.more.trigger',
    label: translate('More'),
    icon: 'assets/icons/more.svg',
    onPress: () => {},
  };
  return (
    <div className={styles.bar}>
      <div className={styles.panel}>
        {children && <div className={styles.first}>{children}</div>}
        {actions.map((action) => button(action, isBusy || !items.length || !!action.isDisabled))}
        {more.length > 0 && <PopupMenu button={button(trigger, isBusy)} label={trigger.label} groups={[more]} />}
      </div>
      {isBusy && <Spinner />}
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
    </div>
  );
});
