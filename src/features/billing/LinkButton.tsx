import { OfferButton } from '../../controls/OfferButton';
import { useApp } from '../../ui/appContext';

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
    <OfferButton
      label={label}
      icon={hasArrow ? 'assets/icons/send.svg' : undefined}
      onPress={() => void platform.openOutside(link)}
      id="offer.more"
    />
  );
}
