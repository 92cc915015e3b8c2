import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import styles from './billing.module.css';

interface LinkButtonProps {
  label: string;
  link: string | undefined;
  /** Shows after the label that the page opens outside the app. */
  hasArrow?: boolean;
}

/** Opens a page of the maker, if the build defines its address. */
export function LinkButton({ label, link, hasArrow }: LinkButtonProps) {
  const { platform } = useApp();
  if (!link) return null;
  return (
    <div className={styles.more}>
      <Button
        label={label}
        icon={hasArrow ? 'assets/icons/send.svg' : undefined}
        onPress={() => void platform.openOutside(link)}
        id="offer.more"
      />
    </div>
  );
}
