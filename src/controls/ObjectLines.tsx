import { compareStructural, computed, makeAutoObservable, runInAction } from 'mobx';
import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';
import { controllerLabel } from '../core/catalog/binding/deviceNames';
import { controllerNames } from '../core/catalog/binding/facts';
import type { CloudObject } from '../core/objects/cloudObject';
import styles from './ObjectLine.module.css';

/** The layout of a list's lines: states beside the names, or all below them if one doesn't fit. */
class LineLayout {
  private listWidth = Infinity;
  private textScale = 1;
  private overfullCount = 0;
  /** The last `hasStatesBelow` while the page is covered, when its lines report nothing. */
  private frozenStatesBelow: boolean | undefined = undefined;

  constructor(
    private readonly systems: () => readonly CloudObject[],
    private readonly isCompact: boolean,
  ) {
    // Compared by value, since all lines read the names.
    makeAutoObservable<LineLayout, 'systems' | 'isCompact' | 'namesById'>(this, {
      systems: false,
      isCompact: false,
      namesById: computed({ equals: compareStructural }),
    });
  }

  /** The name of an object's controller, if the list has several. */
  controllerNameOf(object: CloudObject): string | undefined {
    return object.isSystem ? undefined : controllerLabel(object, this.namesById);
  }

  private get namesById(): ReadonlyMap<number, string> {
    return controllerNames(this.systems());
  }

  /** Whether the states are below the names. */
  get hasStatesBelow(): boolean {
    if (this.isCompact) return this.textScale > 1.2;
    return this.frozenStatesBelow ?? this.overfullCount > 0;
  }

  /** Follows the lines, until the returned function freezes the layout. */
  open(): () => void {
    this.frozenStatesBelow = undefined;
    return () => runInAction(() => void (this.frozenStatesBelow = this.hasStatesBelow));
  }

  measure(list: Element): void {
    this.listWidth = list.clientWidth;
    this.textScale = Number(getComputedStyle(list).getPropertyValue('--text-scale')) || 1;
  }

  /** Whether a line fits; `textsWidth` grows with the text scale, `restWidth` doesn't. */
  fits(textsWidth: number, restWidth: number): boolean {
    return textsWidth * this.textScale + restWidth <= this.listWidth;
  }

  /** Counts a line that doesn't fit, until the returned function is called. */
  countOverfull(): () => void {
    this.overfullCount++;
    return () => runInAction(() => void this.overfullCount--);
  }
}

const LinesContext = createContext<LineLayout | undefined>(undefined);

interface ObjectLinesProps {
  /** The controllers of the objects, which the lines name if there are several. */
  systems?: () => readonly CloudObject[];
  /** Limits the length of the texts, so that states are below the names only with a large text size. */
  isCompact?: boolean;
  children: ReactNode;
}

/** Wraps the card of a list whose lines share a layout. */
export function ObjectLines({ systems = () => [], isCompact = false, children }: ObjectLinesProps) {
  const [layout] = useState(() => new LineLayout(systems, isCompact));
  const wrapper = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const list = wrapper.current!.firstElementChild;
    if (!list) return;
    const observer = new ResizeObserver(() => layout.measure(list));
    observer.observe(list);
    const close = layout.open();
    return () => {
      observer.disconnect();
      close();
    };
  }, [layout]);
  return (
    <LinesContext value={layout}>
      <div ref={wrapper} className={styles.lines} data-compact={isCompact || undefined}>
        {children}
      </div>
    </LinesContext>
  );
}

/** The layout of the surrounding list. */
export const useLineLayout = () => useContext(LinesContext);

/** Puts all states of the list below the names while this line doesn't fit. */
export function useOverfull(layout: LineLayout, isOverfull: boolean): void {
  useLayoutEffect(() => (isOverfull ? layout.countOverfull() : undefined), [layout, isOverfull]);
}
