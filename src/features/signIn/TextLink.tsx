import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import styles from './TextLink.module.css';

interface TextLinkProps {
  id: string;
  onPress: () => void;
  children: ReactNode;
}

export function TextLink({ id, onPress, children }: TextLinkProps) {
  return (
    <Button className={styles.link!} data-testid={id} onPress={onPress}>
      {children}
    </Button>
  );
}
