import styles from './PercentRing.module.css';

interface PercentRingProps {
  /** Clockwise from the top; colours as the cloud writes them, with or without "#". */
  segments: readonly { percent: number; colour: string }[];
}

const restColour = '#BDBDBD';

/** Reads the text as one hexadecimal number, so that "FF" is blue. */
function readColour(text: string): string {
  const digits = text.replace('#', '');
  return /^[0-9a-f]+$/i.test(digits) ? `#${digits.slice(-6).padStart(6, '0')}` : restColour;
}

/** A ring chart of percentages; the rest is grey. It is as wide as its parent. */
export function PercentRing({ segments }: PercentRingProps) {
  const shares = segments.map(({ percent }) => Math.min(Math.max(percent, 0), 100));
  const startOf = (index: number) => shares.slice(0, index).reduce((sum, share) => sum + share, 0);
  return (
    <svg className={styles.ring} aria-hidden>
      <circle stroke={restColour} />
      {segments.map(({ colour }, index) => (
        <circle
          key={index}
          stroke={readColour(colour)}
          pathLength={100}
          strokeDasharray={`${shares[index]} ${100 - shares[index]!}`}
          strokeDashoffset={-startOf(index)}
        />
      ))}
    </svg>
  );
}
