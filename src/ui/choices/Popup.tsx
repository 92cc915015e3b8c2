import { type ReactNode, useContext } from 'react';
import { OverlayTriggerStateContext } from 'react-aria-components/Dialog';
import { Popover, type PopoverProps } from 'react-aria-components/Popover';
import { useBack, useDoubleTapGuard } from '../navigation/page';
import styles from './Popup.module.css';

interface PopupProps extends Pick<PopoverProps, 'placement' | 'isNonModal'> {
  children: ReactNode;
}

/** A popup beside the button that opened it. A tap outside, Escape and "Back" close it. */
export function Popup({ children, placement = 'bottom end', ...popover }: PopupProps) {
  return (
    <Popover {...popover} className={styles.popup!} placement={placement} offset={8} containerPadding={8}>
      <CloseOnBack isNonModal={popover.isNonModal} />
      {children}
    </Popover>
  );
}

function CloseOnBack({ isNonModal }: Pick<PopupProps, 'isNonModal'>) {
  const state = useContext(OverlayTriggerStateContext);
  useBack(() => state?.close());
  // While a popup fades out, taps already reach the content below. A non-modal popup is closed by a tap meant for that
  // content, which needs no protection.
  useDoubleTapGuard(isNonModal || state?.isOpen);
  return null;
}
