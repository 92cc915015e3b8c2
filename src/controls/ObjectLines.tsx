import { compareStructural, computed, makeAutoObservable, runInAction } from 'mobx';
import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';
import { controllerNames } from '../core/catalog/binding/facts';
import type { CloudObject } from '../core/objects/cloudObject';
import styles from './ObjectLine.module.css';

/** The layout of a list's lines: states beside the names, or all below them if one doesn't fit. */
class Lines {
  private room = Infinity;
  private textScale = 1;
  private overfull = 0;
  /** The last `areHigh` while the page is covered, when its lines report nothing. */
  private kept: boolean | undefined = undefined;

  constructor(private readonly systems: () => readonly CloudObject[]) {
    // Compared by value, since all lines read the names.
    makeAutoObservable<Lines, 'systems' | 'controllers'>(this, {
      systems: false,
      controllers: computed({ equals: compareStructural }),
    });
  }

  /** The name of an object's controller, if the list has several. */
  controllerOf({ isSystem, systemId = -1 }: CloudObject): string | undefined {
    return isSystem || this.controllers.size < 2 ? undefined : this.controllers.get(systemId);
  }

  private get controllers(): ReadonlyMap<number, string> {
    return controllerNames(this.systems());
  }

  /** Whether the states are below the names. */
  get areHigh(): boolean {
    return this.kept ?? this.overfull > 0;
  }

  /** Follows the lines, until the returned function freezes the layout. */
  open(): () => void {
    this.kept = undefined;
    return () => runInAction(() => void (this.kept = this.areHigh));
  }

  measure(list: Element): void {
    this.room = list.clientWidth;
    this.textScale = Number(getComputedStyle(list).getPropertyValue('--text-scale')) || 1;
  }

  /** Whether a line fits; `texts` grows with the text scale, `rest` doesn't. */
  holds(texts: number, rest: number): boolean {
    return texts * this.textScale + rest <= this.room;
  }

  /** Counts a line that doesn't fit, until the returned function is called. */
  overfill(): () => void {
    this.overfull++;
    return () => runInAction(() => void this.overfull--);
  }
}

const LinesContext = createContext<Lines | undefined>(undefined);

interface ObjectLinesProps {
  /** The controllers of the objects, which the lines name if there are several. */
  systems?: () => readonly CloudObject[];
  children: ReactNode;
}

/** Wraps the card of a list whose lines share a layout. */
export function ObjectLines({ systems = () => [], children }: ObjectLinesProps) {
  const [lines] = useState(() => new Lines(systems));
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const list = place.current!.firstElementChild;
    if (!list) return;
    const observer = new ResizeObserver(() => lines.measure(list));
    observer.observe(list);
    const close = lines.open();
    return () => {
      observer.disconnect();
      close();
    };
  }, [lines]);
  return (
    <LinesContext value={lines}>
      <div ref={place} className={styles.lines}>
        {children}
      </div>
    </LinesContext>
  );
}

/** The layout of the surrounding list. */
export const useLines = () => useContext(LinesContext);

/** Puts all states of the list below the names while this line doesn't fit. */
export function useOverfull(lines: Lines, isOverfull: boolean): void {
  useLayoutEffect(() => (isOverfull ? lines.overfill() : undefined), [lines, isOverfull]);
}
