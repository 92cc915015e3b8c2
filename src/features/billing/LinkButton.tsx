import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';

/** Opens a page of the maker, if the build defines its address. */
export function LinkButton({ label, link }: { label: string; link: string | undefined }) {
  const { platform } = useApp();
  return link && <Button label={label} onPress={() => void platform.openOutside(link)} id="offer.more" />;
}
