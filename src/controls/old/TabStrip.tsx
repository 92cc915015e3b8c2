import { useEffect, useRef } from 'react';
import { Button } from 'react-aria-components/Button';
import styles from './TabStrip.module.css';

interface TabStripProps<K extends string | number> {
  /** For screen readers. */
  label: string;
  tabs: readonly { key: K; title: string }[];
  selected?: K;
  onSelect: (key: K) => void;
  /** Each tab's test id is this, a dot and its key. */
  id: string;
}

/** A row of underlined tabs that scrolls sideways, and follows the selected one. */
export function TabStrip<K extends string | number>({ label, tabs, selected, onSelect, id }: TabStripProps<K>) {
  const row = useRef<HTMLElement>(null);
  useEffect(() => {
    const tab = row.current?.querySelector('[aria-current]');
    tab?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [selected]);
  return (
    <nav ref={row} className={styles.tabs} aria-label={label} data-sideways data-testid={`${id}s`}>
      {tabs.map(({ key, title }) => (
        <Button
          key={key}
          className={styles.tab!}
          aria-current={key === selected ? 'page' : undefined}
          onPress={() => onSelect(key)}
          data-testid={`${id}.${key}`}
        >
          {title}
        </Button>
      ))}
    </nav>
  );
}
