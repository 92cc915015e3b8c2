import styles from './StateBox.module.css';
import { textOnState } from './textOnState';

interface StateBoxProps {
  state: string;
  colour: string;
  /** The text below the state. */
  caption?: string;
}

/** A state in large letters on its colour. The letters are dark if the colour is light. */
export const StateBox = ({ state, colour, caption }: StateBoxProps) => (
  <p className={styles.box} style={{ background: colour, color: textOnState(colour) }}>
    <strong>{state}</strong>
    {caption}
  </p>
);
