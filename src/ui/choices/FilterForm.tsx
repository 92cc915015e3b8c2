import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { translate } from '../../core/texts/translate';
import { SearchField } from '../fields/SearchField';
import { ReachedEnd } from '../lists/ReachedEnd';
import { CheckRow } from '../rows/CheckRow';
import { ProgressLine } from '../states/ProgressLine';
import styles from './FilterForm.module.css';
import { type FilterGroup, findCases, toggleAll, toggleCase } from './filters';
import { FoldingSection } from './FoldingSection';

interface FilterFormProps {
  groups: readonly FilterGroup[];
  onChange: (groups: FilterGroup[]) => void;
}

/** Ticks the cases of a list's filters. */
export function FilterForm({ groups, onChange }: FilterFormProps) {
  return groups.map((group, at) => {
    const { title, cases, pages } = group;
    // One system alone leaves nothing to choose.
    if (pages && !pages.hasMore && cases.length < 2) return null;
    return (
      <FoldingSection key={title} title={title} isOpenAtFirst={!pages}>
        {() => <Cases group={group} onChange={(next) => onChange(groups.with(at, next))} />}
      </FoldingSection>
    );
  });
}

/** So many rows more are drawn each time that the end comes into sight. */
const portion = 50;

const Cases = observer(function Cases(props: { group: FilterGroup; onChange: (group: FilterGroup) => void }) {
  const { group, onChange } = props;
  const { pages } = group;
  const [text, setText] = useState('');
  const [drawn, setDrawn] = useState(portion);
  const found = findCases(group.cases, text);
  const goOn = found.length > drawn ? () => setDrawn(drawn + portion) : pages?.hasMore && pages.loadMore;
  return (
    <>
      {pages && (
        <div className={styles.search}>
          <SearchField
            onChange={(typed) => {
              setText(typed);
              setDrawn(portion);
            }}
          />
        </div>
      )}
      <CheckRow title={translate('All')} isChecked={!group.isEnabled} onChange={() => onChange(toggleAll(group))} />
      {found.slice(0, drawn).map((one, at) => (
        <CheckRow key={at} title={one.title} isChecked={one.isOn} onChange={() => onChange(toggleCase(group, one))} />
      ))}
      {goOn && (
        <ReachedEnd key={`${found.length} ${drawn}`} onReach={goOn}>
          <ProgressLine isBusy />
        </ReachedEnd>
      )}
    </>
  );
});
