import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { mayCommand } from '../../../../../controls/commands';
import { useStepping } from '../../../../../controls/stepping/useStepping';
import { bindControl } from '../../../../../core/catalog/binding/controlBinding';
import { liveNumber } from '../../../../../core/catalog/binding/metrics';
import type { NumberControl } from '../../../../../core/catalog/controls';
import { useApp } from '../../../../../ui/appContext';
import { LiveRegion } from '../../../../../ui/basics/LiveRegion';
import { CommandOutline } from '../../../../../ui/motion/CommandOutline';
import { useTile } from '../../tile';
import { ValueBlock, writeValue } from '../../values';
import styles from './Channel.module.css';
import { TapButton } from './TapButton';

interface ChannelProps {
  /** The prefix of its parts' test ids, such as "tile.dhw". */
  id: string;
  /** The path of the current temperature. */
  actualPath: string;
  caption: string;
  /** The control for the target. */
  target?: ReactNode;
  power: ReactNode;
  /** An additional row below. */
  children?: ReactNode;
}

/** The heating or hot water of a boiler: current temperature, target and switch. */
export const Channel = observer(function Channel(props: ChannelProps) {
  const { id, actualPath, caption, target, power, children } = props;
  const { object, rows } = useTile();
  const isTall = rows > 1;
  return (
    <div className={styles.channel} data-tall={isTall || undefined}>
      <div className={styles.row}>
        <div className={styles.actual}>
          <ValueBlock
            value={liveNumber(object, actualPath)?.toFixed(1)}
            unit="°C"
            size={22}
            caption={caption}
            id={`${id}.actual`}
          />
        </div>
        {target}
        <div className={styles.power}>{power}</div>
      </div>
      {children}
    </div>
  );
});

interface TargetProps {
  control: NumberControl;
  caption: string;
  decimals: number;
  isDisabled?: boolean;
  id: string;
}

/** The target temperature, between buttons that change it. */
export const Target = observer(function Target({ control, caption, decimals, isDisabled, id }: TargetProps) {
  const { object, commandId } = useTile();
  const { notices } = useApp();
  const stepping = useStepping(bindControl(object, control), {
    range: control,
    step: control.step,
    pause: 3000,
    mayStep: () => mayCommand(object, notices, { control }),
  });
  const button = (direction: 'down' | 'up') => (
    <TapButton stepping={stepping} direction={direction} isDisabled={isDisabled} id={`${commandId}.setpoint`} />
  );
  return (
    <div className={styles.target}>
      <CommandOutline isAround isBusy={stepping.bound.isBusy} hasFailed={stepping.bound.hasFailed}>
        <div className={styles.stepper}>
          {button('down')}
          <ValueBlock
            value={stepping.shownValue?.toFixed(decimals)}
            unit="°"
            size={22}
            isCentred
            caption={caption}
            id={`${id}.target`}
          />
          {button('up')}
          <LiveRegion>
            {stepping.announcement !== undefined && writeValue(stepping.announcement.toFixed(decimals))}
          </LiveRegion>
        </div>
      </CommandOutline>
    </div>
  );
});
