import { compareStructural, computed, makeAutoObservable, runInAction } from 'mobx';
import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';
import { controllerNames } from '../core/catalog/binding/facts';
import type { CloudObject } from '../core/objects/cloudObject';
import styles from './ObjectLine.module.css';

/** How much room the lines of one list have, and whether any of them needs more. */
class Lines {
  private room = Infinity;
  private textScale = 1;
  private overfull = 0;
  /** How the lines stand while their page is covered, where none of them tells what it needs. */
  private kept: boolean | undefined = undefined;

  constructor(private readonly systems: () => readonly CloudObject[]) {
    // Most events of a controller don't concern its name, which all lines read.
    makeAutoObservable<Lines, 'systems' | 'controllers'>(this, {
      systems: false,
      controllers: computed({ equals: compareStructural }),
    });
  }

  /** The name of the controller that an object belongs to, if there are several. */
  controllerOf({ isSystem, systemId = -1 }: CloudObject): string | undefined {
    return isSystem || this.controllers.size < 2 ? undefined : this.controllers.get(systemId);
  }

  private get controllers(): ReadonlyMap<number, string> {
    return controllerNames(this.systems());
  }

  /** The states stand below the names. */
  get areHigh(): boolean {
    return this.kept ?? this.overfull > 0;
  }

  /** Until the result is called, the lines tell what they need. */
  open(): () => void {
    this.kept = undefined;
    return () => runInAction(() => void (this.kept = this.areHigh));
  }

  measure(list: Element): void {
    this.room = list.clientWidth;
    this.textScale = Number(getComputedStyle(list).getPropertyValue('--text-scale')) || 1;
  }

  /** Whether a line fits whose texts are this wide, beside what doesn't grow with them. */
  holds(texts: number, rest: number): boolean {
    return texts * this.textScale + rest <= this.room;
  }

  /** One line more that doesn't fit, until the result is called. */
  overfill(): () => void {
    this.overfull++;
    return () => runInAction(() => void this.overfull--);
  }
}

const LinesContext = createContext<Lines | undefined>(undefined);

interface ObjectLinesProps {
  /** The controllers whose objects the list mixes: if there are several, each line names its own. */
  systems?: () => readonly CloudObject[];
  children: ReactNode;
}

/** Around the card of a list: if the state of one object has no room beside its name, all have it below. */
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

/** The list around a line. */
export const useLines = () => useContext(LinesContext);

/** Lets the lines of a list stand high while one of them needs it. */
export function useOverfull(lines: Lines, isOverfull: boolean): void {
  useLayoutEffect(() => (isOverfull ? lines.overfill() : undefined), [lines, isOverfull]);
}
