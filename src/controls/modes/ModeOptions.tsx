import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ToggleButton } from 'react-aria-components/ToggleButton';
import { ToggleButtonGroup } from 'react-aria-components/ToggleButtonGroup';
import type { Bound } from '../../core/bound';
import { Icon } from '../../ui/icons/Icon';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { useChange } from '../../ui/rows/useChange';
import { useBeforeLeaving } from '../../ui/useBeforeLeaving';
import { modeLabel } from './modeLabels';
import styles from './ModeOptions.module.css';

export interface ModeOption {
  value: number;
  label: string;
}

interface ModeOptionsProps {
  bound: Bound<number>;
  options: readonly ModeOption[];
  /** Selects the short labels and begins the test ids, such as "control.working-mode.3". */
  id?: string;
  label?: string;
  /** Called with the tapped mode, and with undefined once it is sent. */
  onPick?: (mode: number | undefined) => void;
}

const pause = 1000;

/** A grid of modes. A choice is sent after a second, or when the view or the app is left. */
export const ModeOptions = observer(function ModeOptions(props: ModeOptionsProps) {
  const { bound, options, id, label, onPick } = props;
  const { set, hasFailed } = useChange(bound);
  const [pending, setPending] = useState<number>();
  const isKnown = options.some(({ value }) => value === pending);
  if (pending !== undefined && (!isKnown || pending === bound.value)) setPending(undefined);

  const commit = () => {
    setPending(undefined);
    if (pending !== undefined && isKnown && pending !== bound.value && bound.isEnabled && !bound.isBusy) set(pending);
  };
  const commitNow = useEffectEvent(commit);
  useEffect(() => {
    if (pending === undefined) return;
    const timer = setTimeout(() => commitNow(), pause);
    return () => clearTimeout(timer);
  }, [pending]);
  useBeforeLeaving(commit);
  const tell = useEffectEvent(() => onPick?.(pending));
  useEffect(() => tell(), [pending]);

  const grid = useRef<HTMLDivElement>(null);
  const fit = useFit(grid);
  const shown = pending ?? bound.value;
  if (options.length === 0) return null;
  return (
    <ToggleButtonGroup
      ref={grid}
      className={styles.grid!}
      data-locked={!bound.isEnabled || undefined}
      style={{ '--columns': Math.min(options.length, 3) }}
      aria-label={label}
      disallowEmptySelection
      selectedKeys={shown === undefined ? [] : [shown]}
      // Buttons that are disabled while a command is pending would lose the focus.
      onSelectionChange={(keys) => bound.isBusy || setPending([...keys][0] as number)}
      isDisabled={!bound.isEnabled}
    >
      {options.map((option) => {
        const { icon, labels } = modeLabel(id, option.value, option.label);
        const text = fit(labels, !!icon);
        return (
          <CommandOutline
            key={option.value}
            isAround
            isBusy={bound.isBusy && option.value === shown}
            hasFailed={hasFailed}
          >
            <ToggleButton
              id={option.value}
              className={styles.tile!}
              aria-label={option.label}
              data-testid={id && `control.${id}.${option.value}`}
            >
              {icon && <Icon name={icon} size={15} />}
              {text && <span className={styles.label}>{text}</span>}
            </ToggleButton>
          </CommandOutline>
        );
      })}
    </ToggleButtonGroup>
  );
});

/** Picks the first text that fits into a tile at its current width. */
function useFit(grid: { readonly current: HTMLElement | null }) {
  const [tile, setTile] = useState<{ width: number; icon: number; widthOf: (text: string) => number }>();
  useEffect(() => {
    const measure = () => {
      const first = grid.current?.querySelector('button');
      const pen = document.createElement('canvas').getContext('2d');
      if (!first || !pen) return;
      const { font, fontSize } = getComputedStyle(first);
      pen.font = font;
      setTile({
        width: first.clientWidth - 8,
        icon: 5 + (15 / 13) * Number.parseFloat(fontSize),
        widthOf: (text) => pen.measureText(text).width,
      });
    };
    const observer = new ResizeObserver(measure);
    if (grid.current) observer.observe(grid.current);
    return () => observer.disconnect();
  }, [grid]);

  return (texts: string[], hasIcon: boolean) => {
    if (!tile) return texts[0];
    const room = tile.width - (hasIcon ? tile.icon : 0);
    return texts.find((text) => tile.widthOf(text) <= room + 0.5) ?? texts.at(-1);
  };
}
