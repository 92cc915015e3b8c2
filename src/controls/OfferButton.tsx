import { Button, type ButtonProps } from '../ui/basics/Button';
import styles from './OfferButton.module.css';

/** The button of an offer: lower, narrower and less round than others. Its icon follows the label. */
export const OfferButton = (props: ButtonProps) => (
  <div className={styles.place}>
    <Button {...props} />
  </div>
);
