import { type Lockable, useLock } from './ConnectionScope';
import { type RowContent, RowFrame } from './RowFrame';

interface RowProps extends RowContent, Lockable {
  onPress?: () => void;
  /** For a row that acts at once and opens nothing. */
  hidesChevron?: boolean;
  id?: string;
}

export function Row({ onPress, hidesChevron, needsConnection, isDisabled, whyNot, id, ...content }: RowProps) {
  const lock = useLock({ needsConnection, isDisabled, whyNot });
  return (
    <RowFrame
      {...content}
      id={id}
      isDimmed={!!lock}
      isInert={!!lock}
      onPress={lock ? lock.explain : onPress}
      hasChevron={!!onPress && !hidesChevron}
    />
  );
}
