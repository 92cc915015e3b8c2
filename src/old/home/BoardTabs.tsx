import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { useBack } from '../../ui/navigation/page';
import styles from './BoardTabs.module.css';
import type { Favourites, PageKey } from './favourites';
import type { SortMode } from './sortMode';

interface BoardTabsProps {
  favourites: Favourites;
  onSelect: (page: PageKey) => void;
}

/** The tabs of the board's pages, if there are several. */
export const BoardTabs = observer(function BoardTabs({ favourites, onSelect }: BoardTabsProps) {
  const { pages, shownPage } = favourites;
  const row = useRef<HTMLElement>(null);
  useEffect(() => {
    const tab = row.current?.querySelector('[aria-current]');
    tab?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [shownPage]);
  const tabs = pages.filter(({ hasTab }) => hasTab);
  if (!tabs.length) return null;
  return (
    <nav ref={row} className={styles.tabs} aria-label={translate('Systems')} data-sideways data-testid="board.tabs">
      {tabs.map(({ key, title }) => (
        <Pressable
          key={key}
          className={styles.tab!}
          aria-current={key === shownPage ? 'page' : undefined}
          onPress={() => onSelect(key)}
          data-testid={`board.tab.${key}`}
        >
          {title}
        </Pressable>
      ))}
    </nav>
  );
});

/** The buttons that end sort mode. */
export const SortBar = observer(function SortBar({ sortMode }: { sortMode: SortMode }) {
  const { isSaving } = sortMode;
  useBack(() => sortMode.cancel());
  return (
    <div className={styles.sort}>
      <Button
        kind="text"
        label={translate('Cancel')}
        isDisabled={isSaving}
        onPress={() => sortMode.cancel()}
        id="board.sort.cancel"
      />
      <Button
        kind="round"
        icon="qelvo-icon-circle-check"
        label={translate('Done')}
        isBusy={isSaving}
        onPress={() => void sortMode.save()}
        id="board.sort.save"
      />
    </div>
  );
});
