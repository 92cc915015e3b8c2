import type { ReactNode } from 'react';
import { useTile } from '../../tile';
import { ValueText } from '../../values';
import styles from './buderus.module.css';

/** The tile below its header. A narrow tile is centred. */
export function Body({ children }: { children: ReactNode }) {
  const isNarrow = useTile().columns === 1;
  return (
    <div className={styles.body} data-centred={isNarrow || undefined} data-testid="tile.readings.area">
      {children}
    </div>
  );
}

interface LineProps {
  children: string;
  look: 'title' | 'headline' | 'activity' | 'note' | 'caption';
  isFault?: boolean;
  id?: string;
}

/** A text that is cut if it doesn't fit on one line. */
export const Line = ({ children, look, isFault, id }: LineProps) => (
  <p className={styles[look]} title={children} data-fault={isFault || undefined} data-testid={id}>
    {children}
  </p>
);

interface ReadingProps {
  caption: string;
  value: number | undefined;
  isPercent?: boolean;
}

/** A temperature or a percentage, below its caption. */
export function Reading({ caption, value, isPercent }: ReadingProps) {
  const text = value?.toFixed(isPercent ? 0 : 1);
  return (
    <div>
      <Line look="caption">{caption}</Line>
      {isPercent ? <ValueText value={text && `${text}%`} size={26} /> : <ValueText value={text} unit="°" size={26} />}
    </div>
  );
}
