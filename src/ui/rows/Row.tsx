import { useState } from 'react';
import { Spinner } from '../basics/Spinner';
import { type Lockable, useLock } from './ConnectionScope';
import { type RowContent, RowFrame } from './RowFrame';

interface RowProps extends RowContent, Lockable {
  /** While a returned promise is pending, the row shows a spinner and can't be pressed again. */
  onPress?: () => unknown;
  /** For a row that is a toggle button. */
  isSelected?: boolean;
  /** For a row that acts at once and opens nothing. */
  hidesChevron?: boolean;
  id?: string;
}

export function Row({
  onPress,
  isSelected,
  hidesChevron,
  needsConnection,
  isDisabled,
  whyNot,
  id,
  ...content
}: RowProps) {
  const lock = useLock({ needsConnection, isDisabled, whyNot });
  const [isRunning, setRunning] = useState(false);
  const press = () => {
    const promise = isRunning ? undefined : onPress?.();
    if (!(promise instanceof Promise)) return;
    setRunning(true);
    void promise.finally(() => setRunning(false));
  };
  return (
    <RowFrame
      {...content}
      id={id}
      isDimmed={!!lock}
      isInert={!!lock}
      onPress={lock ? lock.explain : onPress && press}
      isSelected={isSelected}
      trailing={isRunning ? <Spinner /> : content.trailing}
      hasChevron={!!onPress && !hidesChevron && !isRunning}
    />
  );
}
