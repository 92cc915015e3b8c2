import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { translate } from '../../core/texts/translate';
import { SearchField } from '../fields/SearchField';
import { PageEnd } from '../lists/PageEnd';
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

/** Checkboxes for the cases of a list's filters. */
export const FilterForm = observer(function FilterForm({ groups, onChange }: FilterFormProps) {
  return groups.map((group, at) => {
    const { title, cases, isLong, pages } = group;
    const hasAllCases = !pages || (pages.isLoaded && !pages.hasMore);
    // A single case leaves nothing to choose.
    if (isLong && hasAllCases && cases.length < 2) return null;
    return (
      <FoldingSection key={title} title={title} isOpenAtFirst={!isLong}>
        {() => <CaseRows group={group} onChange={(next) => onChange(groups.with(at, next))} />}
      </FoldingSection>
    );
  });
});

/** How many more rows are drawn each time the user reaches the end. */
const batchSize = 50;

const CaseRows = observer(function CaseRows(props: { group: FilterGroup; onChange: (group: FilterGroup) => void }) {
  const { group, onChange } = props;
  const { isLong, pages } = group;
  const [searchText, setSearchText] = useState('');
  const [rowCount, setRowCount] = useState(batchSize);
  const foundCases = findCases(group.cases, searchText);
  return (
    <>
      {isLong && (
        <div className={styles.search}>
          <SearchField
            onChange={(text) => {
              setSearchText(text);
              setRowCount(batchSize);
            }}
          />
        </div>
      )}
      <CheckRow title={translate('All')} isChecked={!group.isEnabled} onChange={() => onChange(toggleAll(group))} />
      {foundCases.slice(0, rowCount).map((filterCase, at) => (
        <CheckRow
          key={at}
          title={filterCase.title}
          isChecked={filterCase.isOn}
          onChange={() => onChange(toggleCase(group, filterCase))}
        />
      ))}
      {foundCases.length > rowCount ? (
        <ReachedEnd key={rowCount} onReach={() => setRowCount(rowCount + batchSize)} />
      ) : (
        pages && (
          <PageEnd list={pages}>
            <ProgressLine isBusy />
          </PageEnd>
        )
      )}
    </>
  );
});
