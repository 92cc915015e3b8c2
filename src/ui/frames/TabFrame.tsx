import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { Icon } from '../icons/Icon';
import { useScrollToChosen } from '../lists/useScrollToChosen';
import styles from './TabFrame.module.css';

export interface Tab {
  key: string;
  label: string;
  /** Shown if `label` doesn't fit. */
  shortLabel?: string;
  icon: string;
  /** How many objects need attention. */
  attention?: number;
  hasNews?: boolean;
  /** Called on a tap instead of selecting the tab. */
  open?: () => void;
}

interface TabFrameProps {
  tabs: readonly Tab[];
  selected: string;
  onSelect: (key: string) => void;
  children: ReactNode;
  id?: string;
}

/** A tab bar with the pages above it. Seven or more tabs scroll if they don't fit. */
export const TabFrame = observer(function TabFrame({ tabs, selected, onSelect, children, id }: TabFrameProps) {
  const tabRow = useRef<HTMLDivElement>(null);
  const [hiddenTabs, setHiddenTabs] = useState({ before: false, after: false });
  const updateArrows = () => {
    const { scrollLeft, scrollWidth, clientWidth } = tabRow.current!;
    const before = scrollLeft > 1;
    const after = scrollWidth - clientWidth - scrollLeft > 1;
    setHiddenTabs((last) => (last.before === before && last.after === after ? last : { before, after }));
  };
  useSizeChange(tabRow, updateArrows);
  useLayoutEffect(updateArrows, [tabs.length]);

  return (
    <div className={styles.frame} data-testid={id}>
      <div className={styles.pages}>{children}</div>
      <nav
        className={styles.bar}
        data-testid="tabs"
        data-many={tabs.length > 6 || undefined}
        data-before={hiddenTabs.before}
        data-after={hiddenTabs.after}
      >
        <div ref={tabRow} className={styles.row} data-sideways onScroll={updateArrows}>
          {tabs.map((tab) => (
            <TabButton
              key={tab.key}
              tab={tab}
              isSelected={tab.key === selected}
              count={tabs.length}
              onPress={tab.open ?? (() => onSelect(tab.key))}
            />
          ))}
        </div>
      </nav>
    </div>
  );
});

interface TabButtonProps {
  tab: Tab;
  isSelected: boolean;
  /** How many tabs share the bar. */
  count: number;
  onPress: () => void;
}

function TabButton({ tab, isSelected, count, onPress }: TabButtonProps) {
  const { key, icon, label, shortLabel, attention = 0, hasNews } = tab;
  const newsText = attention ? String(attention) : hasNews ? translate('More notifications') : undefined;
  return (
    <Button
      ref={useScrollToChosen(isSelected, count)}
      className={styles.tab!}
      data-testid={`tabs.${key}`}
      aria-label={newsText ? `${label}, ${newsText}` : label}
      aria-current={isSelected ? 'page' : undefined}
      onPress={onPress}
    >
      <span className={styles.icon} aria-hidden>
        <Icon name={icon} />
        {attention > 0 && <span className={styles.count}>{attention}</span>}
        {hasNews && <span className={styles.dot} data-testid="tabs.more.notification" />}
      </span>
      <FittedLabel text={label} short={shortLabel} />
    </Button>
  );
}

/** Shows the full text, or the short one if the full text doesn't fit. */
function FittedLabel({ text, short }: { text: string; short?: string }) {
  const frame = useRef<HTMLSpanElement>(null);
  const fullText = useRef<HTMLSpanElement>(null);
  const shortText = useRef<HTMLSpanElement>(null);
  const [fits, setFits] = useState(true);
  const [isFading, setFading] = useState(false);
  const measure = () => {
    const fitsIn = (label: HTMLElement) => label.offsetWidth <= frame.current!.clientWidth;
    setFits(fitsIn(fullText.current!));
    setFading(!fitsIn(shortText.current ?? fullText.current!));
  };
  useLayoutEffect(measure, [fits, short]);
  useSizeChange(frame, measure);
  // The width changes once the font has loaded.
  useSizeChange(fullText, measure);
  const isShort = !fits && !!short;
  return (
    <span ref={frame} className={styles.label} data-cut={isShort || undefined} data-fading={isFading || undefined}>
      <span ref={fullText}>{text}</span>
      {isShort && <span ref={shortText}>{short}</span>}
    </span>
  );
}

function useSizeChange(element: React.RefObject<HTMLElement | null>, onChange: () => void): void {
  const reportChange = useEffectEvent(onChange);
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => reportChange());
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
}
