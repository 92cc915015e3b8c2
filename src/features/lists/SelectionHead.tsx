import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { LargeTitle } from '../../ui/frames/LargeTitle';
import { lazy } from '../../ui/navigation/lazy';
import { useBack, usePage } from '../../ui/navigation/page';
import type { AccountList } from './accountList';
import styles from './lists.module.css';

const ObjectBar = lazy(
  () => import('./ObjectBar'),
  () => null,
);

/** The header of a list while the user selects objects. It stays in view when the list scrolls. */
export const SelectionHead = observer(function SelectionHead({ list }: { list: AccountList }) {
  const { selection } = list;
  const { isTop } = usePage();
  useBack(() => selection.leave());
  useEffect(() => {
    if (!isTop) return;
    const leaveByKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !event.defaultPrevented) selection.leave();
    };
    addEventListener('keydown', leaveByKey);
    return () => removeEventListener('keydown', leaveByKey);
  }, [selection, isTop]);
  return (
    <div className={styles.selecting}>
      <LargeTitle
        title={translate('lists.selected', selection.items.length)}
        leading={
          <Button
            kind="text"
            label={translate('Cancel')}
            isDisabled={selection.isBusy}
            onPress={() => selection.leave()}
            className={styles.cancel}
            id="lists.selection.cancel"
          />
        }
      >
        <div className={styles.bar}>
          <ObjectBar list={list} />
        </div>
      </LargeTitle>
    </div>
  );
});
