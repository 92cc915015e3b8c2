import { translate } from '../../../core/texts/translate';
import { Icon } from '../../../ui/icons/Icon';

const full = 4;

/** How much is left in the battery of a radio device, from 1 to 4. Nothing while it doesn't tell. */
export function PowerLevel({ level }: { level: number | undefined }) {
  if (!level) return null;
  const bars = level > 0 && level < full ? level : full;
  return <Icon name={`qci-battery-level-${bars}`} label={translate('device.battery', bars, full)} />;
}
