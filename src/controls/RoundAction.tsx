import { Button } from 'react-aria-components/Button';
import { Spinner } from '../ui/basics/Spinner';
import { Icon } from '../ui/icons/Icon';
import styles from './RoundAction.module.css';

interface RoundActionProps {
  icon: string;
  label: string;
  /** Whether the circle is filled with the accent colour. */
  isSelected: boolean;
  isBusy: boolean;
  isDisabled: boolean;
  onPress: () => void;
  /** In pixels. */
  size?: number;
  id: string;
}

/** A round button that sends a command to an object. */
export function RoundAction(props: RoundActionProps) {
  const { icon, label, isSelected, isBusy, isDisabled, onPress, size = 50, id } = props;
  return (
    <Button
      className={styles.action!}
      style={{ '--button': `${size}px` }}
      onPress={onPress}
      isPending={isBusy}
      isDisabled={isDisabled}
      aria-label={label}
      data-selected={isSelected || undefined}
      data-testid={id}
    >
      <span className={styles.face} title={label}>
        {isBusy ? <Spinner size={size * 0.4} /> : <Icon name={icon} size={size * 0.44} />}
      </span>
    </Button>
  );
}
