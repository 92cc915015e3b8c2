import { luminance } from '../../../ui/theme/colours';
import styles from './StateBox.module.css';

interface StateBoxProps {
  state: string;
  colour: string;
  /** What is in this state. */
  caption?: string;
}

/** A state in large letters on its colour. Some colours are light. */
export const StateBox = ({ state, colour, caption }: StateBoxProps) => (
  <p className={styles.box} style={{ background: colour, color: luminance(colour) > 0.5 ? '#111114' : '#fff' }}>
    <strong>{state}</strong>
    {caption}
  </p>
);
