import { Icon } from '../icons/Icon';
import { luminance } from '../theme/colours';
import styles from './Swatch.module.css';

interface SwatchProps {
  /** A valid CSS colour, not the cloud's raw text. */
  colour: string;
  size: number;
  isChosen?: boolean;
}

export function Swatch({ colour, size, isChosen }: SwatchProps) {
  return (
    <span
      className={styles.swatch}
      style={{ width: size, height: size, background: colour, color: luminance(colour) > 0.5 ? '#000000' : '#FFFFFF' }}
      data-chosen={isChosen || undefined}
    >
      {isChosen && <Icon name="check" size={size / 2} />}
    </span>
  );
}
