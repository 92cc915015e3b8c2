import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { FilterForm } from '../../ui/choices/FilterForm';
import { SheetFrame } from '../../ui/frames/SheetFrame';
import type { ListView } from './listView';
import styles from './oldLists.module.css';

interface FilterSheetProps {
  view: ListView;
  close: () => void;
}

/** Each tick shows in the list at once. */
export default observer(function FilterSheet({ view, close }: FilterSheetProps) {
  return (
    <SheetFrame
      title={translate('lists.filters')}
      onCancel={close}
      footer={
        <Button
          kind="plain"
          label={translate('Reset')}
          isDisabled={!view.isFiltered}
          onPress={() => view.reset()}
          id="lists.filters.reset"
        />
      }
    >
      <div className={styles.form}>
        <FilterForm groups={view.groups} onChange={(groups) => view.filter(groups)} />
      </div>
    </SheetFrame>
  );
});
