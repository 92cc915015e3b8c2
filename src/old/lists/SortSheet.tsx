import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { SortForm, type SortOption } from '../../ui/choices/SortForm';
import { SheetFrame } from '../../ui/frames/SheetFrame';
import type { ListView } from './listView';
import styles from './oldLists.module.css';

interface SortSheetProps {
  view: ListView;
  onSort: () => void;
}

export default observer(function SortSheet({ view, onSort }: SortSheetProps) {
  const sort = (options: readonly SortOption[] = []) => {
    void view.sortBy(options);
    onSort();
  };
  return (
    <SheetFrame title={translate('lists.sort')}>
      <div className={styles.form}>
        <SortForm groups={[{ options: view.sorting }]} onChange={([group]) => sort(group?.options)} />
      </div>
    </SheetFrame>
  );
});
