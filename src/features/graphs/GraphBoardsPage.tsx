import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ChartOptions } from '../../controls/charts/chartOptions';
import { PeriodChart } from '../../controls/charts/PeriodChart';
import { CombinedBoard } from '../../core/settings/combinedBoard';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import { LargeTitle } from '../../ui/frames/LargeTitle';
import { BackButton } from '../../ui/navigation/BackButton';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { RetryButton } from '../../ui/states/RetryButton';
import { useFailureNotice } from '../../ui/useFailureNotice';
import { BoardBar } from './BoardBar';
import styles from './boards.module.css';
import { largestLineCount } from './editBoard';
import { GraphBoards } from './graphBoards';
import { ObjectChips } from './ObjectChips';

/** Charts that the user composes from the lines of several objects. */
export default observer(function GraphBoardsPage() {
  const { platform, session } = useApp();
  const { userSettings, objects, charts, lists } = useHub();
  const owner = session.isOwn ? session.account?.email : undefined;
  const boards = useHolder(() => {
    const combinedBoard = new CombinedBoard(platform.preferences);
    return new GraphBoards({ userSettings, objects, charts, lists, combinedBoard, owner });
  });
  useFailureNotice(
    () => boards.isSaving,
    () => (boards.hasSaveFailed ? translate('Graph boards save failed') : noRoomText(boards)),
  );
  const title = catalogText('app.compareTab');
  return (
    <PageFrame isWide>
      <LargeTitle title={title} leading={<BackButton />} />
      <Content boards={boards} />
    </PageFrame>
  );
});

const noRoomText = (boards: GraphBoards) => (boards.isOverfull ? translate('graphs.full') : undefined);

const Content = observer(function Content({ boards }: { boards: GraphBoards }) {
  const { loading, isSaving } = boards;
  if (loading.state === 'failed')
    return (
      <EmptyState
        icon="alert"
        title={translate('Graph boards load failed')}
        onRetry={() => void loading.load()}
        retryId="graphs.boards.retryLoad"
      />
    );
  if (!boards.boards.length) return <Waiting />;
  return (
    <div className={styles.content} inert={isSaving} aria-busy={isSaving}>
      <BoardBar boards={boards} />
      <Notes boards={boards} />
      <div className={styles.heading}>
        <h2>{catalogText('app.compareObjects', { max: largestLineCount })}</h2>
        {isSaving && <Spinner size={16} />}
      </div>
      <ObjectChips boards={boards} />
      <BoardChart boards={boards} />
    </div>
  );
});

const Waiting = () => (
  <div className={styles.waiting} role="status">
    <Spinner label={translate('Loading')} />
  </div>
);

/** Failures, deleted objects, and the import of an old version's board. */
const Notes = observer(function Notes({ boards }: { boards: GraphBoards }) {
  const { hasSaveFailed, oldBoard, missingObjects, deletedObjects, isLoadingObjects } = boards;
  const names = deletedObjects.map(({ name }) => name).join(', ');
  const notes = [noRoomText(boards), names && translate('graphs.gone', names)].filter(Boolean);
  const noteWithButton = (text: string, label: string, onPress: () => void, id: string, isDisabled?: boolean) => (
    <div className={styles.note} role="status">
      <p>{text}</p>
      <Button kind="pill" label={label} onPress={onPress} isDisabled={isDisabled} id={id} />
    </div>
  );
  return (
    <>
      {hasSaveFailed &&
        noteWithButton(
          translate('Graph boards save failed'),
          translate('Retry'),
          () => void boards.save(),
          'graphs.boards.retrySave',
        )}
      {notes.map((text) => (
        <div key={text} className={styles.note} role="status">
          <p>{text}</p>
        </div>
      ))}
      {!isLoadingObjects && missingObjects.length > 0 && (
        <div className={styles.note} role="status">
          <p>{translate('graphs.missing')}</p>
          <RetryButton kind="pill" onRetry={() => void boards.loadObjects()} id="graphs.boards.retryObjects" />
        </div>
      )}
      {oldBoard &&
        noteWithButton(
          translate('Graph boards local selection'),
          translate('Graph boards import'),
          () => void boards.importOld(),
          'graphs.boards.import',
          boards.isFull,
        )}
    </>
  );
});

const BoardChart = observer(function BoardChart({ boards }: { boards: GraphBoards }) {
  const [options] = useState(() => new ChartOptions());
  const { chart, isLoadingObjects, selectedBoard } = boards;
  if (isLoadingObjects) return <Waiting />;
  if (!chart)
    return (
      <p className={styles.hint}>
        {catalogText(selectedBoard.objects.length ? 'app.compareHint' : 'app.compareHintEmpty')}
      </p>
    );
  return (
    <div className={styles.chart}>
      <PeriodChart chart={chart} options={options} onPeriod={(period) => void boards.setPeriod(period)} />
    </div>
  );
});
