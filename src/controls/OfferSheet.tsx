import type { ReactNode } from 'react';
import { translate } from '../core/texts/translate';
import { Button } from '../ui/basics/Button';
import { Icon } from '../ui/icons/Icon';
import styles from './OfferSheet.module.css';

interface OfferSheetProps {
  icon: string;
  title?: string;
  text?: string;
  onClose: () => void;
  children: ReactNode;
}

/** A sheet with an occasional offer or question, which "Not now" closes. */
export function OfferSheet({ icon, title, text, onClose, children }: OfferSheetProps) {
  return (
    <article className={styles.offer}>
      <div className={styles.picture}>
        <Icon name={icon} size={56} />
      </div>
      {title && <h2 className={styles.title}>{title}</h2>}
      {text && <p>{text}</p>}
      {children}
      <Button kind="plain" label={translate('Not now')} onPress={onClose} id="offer.later" />
    </article>
  );
}
