import { type ReactNode, useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { Icon } from '../icons/Icon';
import { Section } from '../rows/Section';
import styles from './FoldingSection.module.css';

interface FoldingSectionProps {
  title: string;
  isOpenAtFirst?: boolean;
  /** Drawn only while the section is open. */
  children: () => ReactNode;
}

/** A card of rows below a title that collapses and expands them. */
export function FoldingSection({ title, isOpenAtFirst = true, children }: FoldingSectionProps) {
  const [isOpen, setOpen] = useState(isOpenAtFirst);
  return (
    <div className={styles.folding}>
      <h2>
        <Button className={styles.title!} aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
          {title}
          <Icon name={isOpen ? 'up' : 'down'} />
        </Button>
      </h2>
      {isOpen && <Section look="card">{children()}</Section>}
    </div>
  );
}
