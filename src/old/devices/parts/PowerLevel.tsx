import { translate } from '../../../core/texts/translate';
import { Icon } from '../../../ui/icons/Icon';

const full = 4;

/** The battery level of a radio device, from 1 to 4. Shows nothing while the level is unknown. */
export function PowerLevel({ level }: { level: number | undefined }) {
  if (!level) return null;
  const bars = level > 0 && level < full ? level : full;
  return <Icon name={`assets/icons/pwr${bars - 1}.svg`} label={translate('device.battery', bars, full)} />;
}
