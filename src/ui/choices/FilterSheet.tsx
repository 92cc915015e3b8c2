import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { SheetFrame } from '../frames/SheetFrame';
import { FilterForm } from './FilterForm';
import type { Filters } from './filters';
import styles from './FilterSheet.module.css';

interface FilterSheetProps {
  filters: Filters;
  close: () => void;
}

/** A list's filters. Each change applies to the list at once. */
export default observer(function FilterSheet({ filters, close }: FilterSheetProps) {
  return (
    <SheetFrame
      title={translate('lists.filters')}
      onCancel={close}
      footer={
        <Button kind="plain" label={translate('Reset')} onPress={() => filters.reset()} id="lists.filters.reset" />
      }
    >
      <div className={styles.form}>
        <FilterForm groups={filters.groups} onChange={(groups) => filters.filter(groups)} />
      </div>
    </SheetFrame>
  );
});
