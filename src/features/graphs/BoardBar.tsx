import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useRef } from 'react';
import { Button } from 'react-aria-components/Button';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { askWhether } from '../../ui/decide/askWhether';
import { Icon } from '../../ui/icons/Icon';
import { useDoubleTapGuard, useNavigator } from '../../ui/navigation/page';
import styles from './boards.module.css';
import type { GraphBoards } from './graphBoards';
import type { GraphBoard } from './savedBoard';

/** The boards as a row of tabs, which scrolls the selected one to the middle. */
export const BoardBar = observer(function BoardBar({ boards }: { boards: GraphBoards }) {
  const navigator = useNavigator();
  const strip = useRef<HTMLDivElement>(null);
  const { selectedId, boards: boardList } = boards;
  const reveal = useEffectEvent(() => {
    const segment = strip.current!.querySelector<HTMLElement>('[data-shown]');
    if (!segment) return;
    const { clientWidth, scrollWidth } = strip.current!;
    const middle = segment.offsetLeft - (clientWidth - segment.offsetWidth) / 2;
    strip.current!.scrollTo({ left: boardList.at(-1)?.id === selectedId ? scrollWidth : middle, behavior: 'smooth' });
  });
  useEffect(() => reveal(), [selectedId, boardList.length]);
  // The next board moves to the place of a removed one.
  useDoubleTapGuard(boardList.length);

  const remove = async (board: GraphBoard, name: string) => {
    const isSure = !board.shownLines.size || (await askToRemove(name));
    if (isSure) await boards.remove(board);
  };
  const askToRemove = (name: string) =>
    askWhether(navigator, {
      title: catalogText('app.compareBoardRemoveTitle', { name }),
      subtitle: catalogText('app.compareBoardRemoveDescription'),
      label: translate('Delete'),
      kind: 'main',
      id: 'graphs.boards.remove',
    });
  return (
    <div ref={strip} className={styles.bar} data-sideways>
      {boardList.map((board, at) => {
        const { id, saved } = board;
        const name = catalogText('app.compareBoard', { n: at + 1 });
        const isShown = id === selectedId;
        return (
          <div key={id} className={styles.segment} data-shown={isShown || undefined}>
            <Button
              className={styles.select!}
              aria-pressed={isShown}
              onPress={() => void boards.show(id)}
              data-testid={`graphs.boards.select.${id}`}
            >
              <span>{name}</span>
            </Button>
            <Button
              className={styles.remove!}
              aria-label={`${catalogText('app.compareBoardRemove')}: ${name}`}
              isDisabled={boardList.length === 1 && !saved}
              onPress={() => void remove(board, name)}
              data-testid={`graphs.boards.remove.${id}`}
            >
              <Icon name="close" size={16} />
            </Button>
          </div>
        );
      })}
      {!boards.isFull && (
        <Button
          className={styles.addBoard!}
          aria-label={catalogText('app.compareBoardAdd')}
          onPress={() => void boards.add()}
          data-testid="graphs.boards.add"
        >
          <Icon name="plus" size={24} />
        </Button>
      )}
    </div>
  );
});
