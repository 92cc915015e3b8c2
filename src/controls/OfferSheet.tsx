import type { ReactNode } from 'react';
import { translate } from '../core/texts/translate';
import { Button } from '../ui/basics/Button';
import { Icon } from '../ui/icons/Icon';
import styles from './OfferSheet.module.css';

interface OfferSheetProps {
  /** An icon's name, or a view. */
  picture: ReactNode;
  title?: string;
  text?: string;
  onClose: () => void;
  children: ReactNode;
}

/** A sheet with an occasional offer or question, which "Not now" closes. */
export function OfferSheet({ picture, title, text, onClose, children }: OfferSheetProps) {
  return (
    <article className={styles.offer}>
      <div className={styles.picture}>{typeof picture === 'string' ? <Icon name={picture} size={57} /> : picture}</div>
      {title && <h2 className={styles.title}>{title}</h2>}
      {text && <p>{text}</p>}
      {children}
      <Button kind="text" label={translate('Not now')} onPress={onClose} className={styles.later} id="offer.later" />
    </article>
  );
}
