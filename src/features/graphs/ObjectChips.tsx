import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { showFailure } from '../../controls/showFailure';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import { useDoubleTapGuard, useNavigator } from '../../ui/navigation/page';
import { type BoardObject, linesOf } from './boardLines';
import styles from './boards.module.css';
import { addObject, changeLines } from './chooseLines';
import { isBoardFull } from './editBoard';
import type { GraphBoards } from './graphBoards';

/** The objects of the selected board, with a button to add more. */
export const ObjectChips = observer(function ObjectChips({ boards }: { boards: GraphBoards }) {
  const { notices } = useApp();
  const navigator = useNavigator();
  const { selectedBoard, loadedObjects, isLoadingObjects } = boards;
  // The next chip moves to the place of a removed one.
  useDoubleTapGuard(selectedBoard.objects.length);
  const addOther = () => addObject(navigator, boards).catch((failure: unknown) => showFailure(notices, failure));
  return (
    <div className={styles.chips}>
      {selectedBoard.objects.map((object) => (
        <ObjectChip key={object.id} boards={boards} object={object} />
      ))}
      <Button
        className={`${styles.chip} ${styles.addObject}`}
        isDisabled={isLoadingObjects || isBoardFull(selectedBoard, loadedObjects)}
        onPress={() => void addOther()}
        data-testid="graphs.combined.add"
      >
        <Icon name="plus" size={18} />
        {catalogText('app.compareAdd')}
        <Icon name="forward" size={16} />
      </Button>
    </div>
  );
});

interface ObjectChipProps {
  boards: GraphBoards;
  object: BoardObject;
}

/** A tap adds the object to the chart or removes it. */
const ObjectChip = observer(function ObjectChip({ boards, object }: ObjectChipProps) {
  // A board can't be changed before all its objects have been loaded.
  const { selectedBoard, loadedObjects, isLoadingObjects } = boards;
  const { id } = object;
  const name = loadedObjects.get(id)?.name ?? object.name;
  const place = boards.placesOfNamesakes.get(id);
  const shownLines = selectedBoard.shownLines.get(id);
  const lineCount = linesOf(object, loadedObjects).length;
  const isKnown = loadedObjects.has(id);
  const canToggle = shownLines !== undefined || (lineCount > 0 && !isBoardFull(selectedBoard, loadedObjects));
  return (
    <div className={styles.chip} data-chosen={shownLines !== undefined || undefined}>
      <Button
        className={styles.name!}
        aria-pressed={shownLines !== undefined}
        isDisabled={isLoadingObjects || !isKnown || !canToggle}
        onPress={() => void boards.toggle(object)}
        data-testid={`combinedChart.object.${id}`}
      >
        {isKnown && shownLines?.[0] !== undefined && (
          <i className={styles.dot} style={{ background: boards.colourOf(object, shownLines[0]) }} />
        )}
        <span>
          <span>{name}</span>
          {place && <small>{place}</small>}
        </span>
      </Button>
      {isKnown && shownLines && lineCount > 1 && (
        <LinesButton boards={boards} object={object} shownLines={shownLines} />
      )}
      <Button
        className={styles.remove!}
        aria-label={`${translate('Delete')}: ${[name, place].filter(Boolean).join(', ')}`}
        isDisabled={isLoadingObjects}
        onPress={() => void boards.removeObject(object)}
        data-testid={`combinedChart.remove.${id}`}
      >
        <Icon name="close" size={16} />
      </Button>
    </div>
  );
});

/** Names the only line that the chart shows of an object, or counts its lines. Lets the user change them. */
const LinesButton = observer(function LinesButton(props: ObjectChipProps & { shownLines: readonly number[] }) {
  const { boards, object, shownLines } = props;
  const navigator = useNavigator();
  const captionOf = (shownLine: number | undefined) =>
    linesOf(object, boards.loadedObjects).find(({ line }) => line === shownLine)?.caption ?? '';
  const summary =
    shownLines.length === 1
      ? captionOf(shownLines[0])
      : catalogText('app.compareMetrics', { count: shownLines.length });
  return (
    <Button
      className={styles.lines!}
      aria-label={`${catalogText('app.compareMetric')}: ${summary}`}
      isDisabled={boards.isLoadingObjects}
      onPress={() => void changeLines(navigator, boards, object)}
      data-testid={`combinedChart.metrics.${object.id}`}
    >
      <span>{summary}</span>
      <Icon name="forward" size={14} />
    </Button>
  );
});
