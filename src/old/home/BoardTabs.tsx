import { observer } from 'mobx-react-lite';
import { TabStrip } from '../../controls/old/TabStrip';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { LiveRegion } from '../../ui/basics/LiveRegion';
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
  const tabs = pages.filter(({ hasTab }) => hasTab);
  if (!tabs.length) return null;
  return <TabStrip label={translate('Systems')} tabs={tabs} selected={shownPage} onSelect={onSelect} id="board.tab" />;
});

/** The buttons that end sort mode. */
export const SortBar = observer(function SortBar({ sortMode }: { sortMode: SortMode }) {
  const { isSaving, announcement } = sortMode;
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
      <LiveRegion>{announcement}</LiveRegion>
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
