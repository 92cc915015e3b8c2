import { type ReactNode, useContext } from 'react';
import { OverlayTriggerStateContext } from 'react-aria-components/Dialog';
import { Popover, type PopoverProps } from 'react-aria-components/Popover';
import { useBack, useStep } from '../navigation/page';
import styles from './Popup.module.css';

interface PopupProps extends Pick<PopoverProps, 'placement' | 'isNonModal'> {
  children: ReactNode;
}

/** What hangs from the button that opened it. A tap outside, Escape and "Back" close it. */
export function Popup({ children, placement = 'bottom end', ...popover }: PopupProps) {
  return (
    <Popover {...popover} className={styles.popup!} placement={placement} offset={8} containerPadding={8}>
      <LeaveByBack isNonModal={popover.isNonModal} />
      {children}
    </Popover>
  );
}

function LeaveByBack({ isNonModal }: Pick<PopupProps, 'isNonModal'>) {
  const state = useContext(OverlayTriggerStateContext);
  useBack(() => state?.close());
  // Taps reach what it covered while it still fades. One that they pass by closes under a tap that means something else.
  useStep(isNonModal || state?.isOpen);
  return null;
}
