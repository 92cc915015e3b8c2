import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { translate } from '../../core/texts/translate';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useLandscape } from '../../ui/frames/useLandscape';
import { useScrollToChosen } from '../../ui/lists/useScrollToChosen';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { textOn } from '../../ui/theme/colours';
import styles from './schedule.module.css';
import { type WeekBrush, WeekGrid } from './WeekGrid';

interface WeekPageProps {
  title: string;
  week: readonly number[];
  slots: 24 | 48;
  brushes: readonly WeekBrush[];
  /** For other values that cells can have. */
  otherBrushes?: readonly WeekBrush[];
  /** The value of the brush that is selected first. */
  initialValue?: number;
  isEnabled?: boolean;
  paint: (cells: readonly number[], value: number) => void;
  /** At the end of the title bar, which has no back button. */
  closeButton: ReactNode;
}

/** A week below the brushes that paint it. */
export const WeekPage = observer(function WeekPage(props: WeekPageProps) {
  const { title, week, slots, brushes, otherBrushes = [], initialValue, isEnabled = true, paint, closeButton } = props;
  useLandscape();
  const [chosenValue, setChosenValue] = useState(initialValue);
  const activeBrush = brushes.find(({ value }) => value === chosenValue) ?? brushes[0];
  // A brush that is no longer offered stays replaced once it is back.
  if (activeBrush?.value !== chosenValue) setChosenValue(activeBrush?.value);
  return (
    <PageFrame
      isWide
      bar={
        <div className={styles.head}>
          <TitleBar title={title} leading={null} action={closeButton} />
          <div className={styles.brushes} data-sideways>
            {brushes.map((brush) => (
              <Brush
                key={brush.value}
                brush={brush}
                isChosen={brush === activeBrush}
                isEnabled={isEnabled}
                onPress={() => setChosenValue(brush.value)}
              />
            ))}
          </div>
          {isEnabled && (
            <p className={styles.howTo}>
              <span>{translate('Draw sideways to paint')}</span>
              <span>{translate('Draw down to paint')}</span>
            </p>
          )}
        </div>
      }
    >
      <WeekGrid
        week={week}
        slots={slots}
        brushes={[...brushes, ...otherBrushes]}
        brush={isEnabled ? activeBrush : undefined}
        paint={(cells) => activeBrush && paint(cells, activeBrush.value)}
      />
    </PageFrame>
  );
});

interface BrushProps {
  brush: WeekBrush;
  isChosen: boolean;
  isEnabled: boolean;
  onPress: () => void;
}

function Brush({ brush, isChosen, isEnabled, onPress }: BrushProps) {
  const { value, label, note, colour } = brush;
  return (
    <button
      ref={useScrollToChosen(isChosen)}
      type="button"
      className={styles.brush}
      style={{ '--colour': colour, '--on-colour': textOn(colour) }}
      aria-pressed={isChosen}
      disabled={!isEnabled}
      onClick={onPress}
      data-testid={`schedule.brush.${value}`}
    >
      <span>{label}</span> <b>{note}</b>
    </button>
  );
}
