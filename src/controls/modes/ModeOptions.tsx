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

const sendDelay = 1000;

/** A grid of modes. A choice is sent after a second, or when the view or the app is left. */
export const ModeOptions = observer(function ModeOptions(props: ModeOptionsProps) {
  const { bound, options, id, label } = props;
  const { set, hasFailed } = useChange(bound);
  const [pendingMode, setPendingMode] = usePendingMode(props, set);
  const grid = useRef<HTMLDivElement>(null);
  const fittingText = useFittingText(grid);
  const shownMode = pendingMode ?? bound.value;
  const hasChosen = options.some(({ value }) => value === shownMode);
  if (options.length === 0) return null;
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={hasFailed}>
      <ToggleButtonGroup
        ref={grid}
        className={styles.grid!}
        data-locked={!bound.isEnabled || undefined}
        style={{ '--columns': Math.min(options.length, 3) }}
        aria-label={label}
        disallowEmptySelection
        selectedKeys={shownMode === undefined ? [] : [shownMode]}
        // Buttons that are disabled while a command is pending would lose the focus.
        onSelectionChange={(keys) => bound.isBusy || setPendingMode([...keys][0] as number)}
        isDisabled={!bound.isEnabled}
      >
        {options.map((option) => {
          const { icon, labels } = modeLabel(id, option.value, option.label);
          const text = fittingText(labels, !!icon);
          return (
            <ToggleButton
              key={option.value}
              id={option.value}
              className={styles.tile!}
              excludeFromTabOrder={hasChosen && option.value !== shownMode}
              aria-label={option.label}
              data-testid={id && `control.${id}.${option.value}`}
            >
              {icon && <Icon name={icon} size={15} />}
              {text && <span className={styles.label}>{text}</span>}
            </ToggleButton>
          );
        })}
      </ToggleButtonGroup>
    </CommandOutline>
  );
});

/** The tapped mode until it is sent: after a second, or when the view or the app is left. */
function usePendingMode({ bound, options, onPick }: ModeOptionsProps, send: (mode: number) => void) {
  const [pendingMode, setPendingMode] = useState<number>();
  const isOffered = options.some(({ value }) => value === pendingMode);
  if (pendingMode !== undefined && (!isOffered || pendingMode === bound.value)) setPendingMode(undefined);

  const commit = () => {
    setPendingMode(undefined);
    if (pendingMode !== undefined && isOffered && pendingMode !== bound.value && bound.isEnabled && !bound.isBusy)
      send(pendingMode);
  };
  const commitNow = useEffectEvent(commit);
  useEffect(() => {
    if (pendingMode === undefined) return;
    const timer = setTimeout(() => commitNow(), sendDelay);
    return () => clearTimeout(timer);
  }, [pendingMode]);
  useBeforeLeaving(commit);
  const reportPick = useEffectEvent(() => onPick?.(pendingMode));
  useEffect(() => reportPick(), [pendingMode]);
  return [pendingMode, setPendingMode] as const;
}

/** Picks the first text that fits into a tile at its current width. */
function useFittingText(grid: { readonly current: HTMLElement | null }) {
  const [tile, setTile] = useState<{ width: number; icon: number; widthOf: (text: string) => number }>();
  useEffect(() => {
    const measure = () => {
      const firstButton = grid.current?.querySelector('button');
      const context = document.createElement('canvas').getContext('2d');
      if (!firstButton || !context) return;
      const { font, fontSize } = getComputedStyle(firstButton);
      context.font = font;
      setTile({
        width: firstButton.clientWidth - 8,
        icon: 5 + (15 / 13) * Number.parseFloat(fontSize),
        widthOf: (text) => context.measureText(text).width,
      });
    };
    const observer = new ResizeObserver(measure);
    if (grid.current) observer.observe(grid.current);
    return () => observer.disconnect();
  }, [grid]);

  return (texts: string[], hasIcon: boolean) => {
    if (!tile) return texts[0];
    const freeWidth = tile.width - (hasIcon ? tile.icon : 0);
    return texts.find((text) => tile.widthOf(text) <= freeWidth + 0.5) ?? texts.at(-1);
  };
}
