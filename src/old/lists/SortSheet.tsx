import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { SortForm } from '../../ui/choices/SortForm';
import { SheetFrame } from '../../ui/frames/SheetFrame';
import type { ListView } from './listView';
import styles from './oldLists.module.css';

interface SortSheetProps {
  view: ListView;
}

export default observer(function SortSheet({ view }: SortSheetProps) {
  return (
    <SheetFrame title={translate('lists.sort')}>
      <div className={styles.form}>
        <SortForm groups={[{ options: view.sorting }]} onChange={([group]) => void view.sortBy(group?.options ?? [])} />
      </div>
    </SheetFrame>
  );
});
