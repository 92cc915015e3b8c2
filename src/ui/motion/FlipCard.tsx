import { type ReactNode, useState } from 'react';
import styles from './FlipCard.module.css';

/** A card with two faces; it always turns on in the same direction. */
export function FlipCard({ isFlipped, front, back }: { isFlipped: boolean; front: ReactNode; back: ReactNode }) {
  const [turns, setTurns] = useState(isFlipped ? 1 : 0);
  if (isFlipped !== (turns % 2 === 1)) setTurns(turns + 1);
  return (
    <div className={styles.space}>
      <div className={styles.card} style={{ rotate: `x ${turns * 180}deg` }}>
        <div className={styles.face} inert={isFlipped}>
          {front}
        </div>
        <div className={styles.back} inert={!isFlipped}>
          {back}
        </div>
      </div>
    </div>
  );
}
