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
    const isWhole = !pages || (pages.isLoaded && !pages.hasMore);
    // A single case leaves nothing to choose.
    if (isLong && isWhole && cases.length < 2) return null;
    return (
      <FoldingSection key={title} title={title} isOpenAtFirst={!isLong}>
        {() => <Cases group={group} onChange={(next) => onChange(groups.with(at, next))} />}
      </FoldingSection>
    );
  });
});

/** How many more rows are drawn each time the user reaches the end. */
const portion = 50;

const Cases = observer(function Cases(props: { group: FilterGroup; onChange: (group: FilterGroup) => void }) {
  const { group, onChange } = props;
  const { isLong, pages } = group;
  const [text, setText] = useState('');
  const [drawn, setDrawn] = useState(portion);
  const found = findCases(group.cases, text);
  return (
    <>
      {isLong && (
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
      {found.length > drawn ? (
        <ReachedEnd key={drawn} onReach={() => setDrawn(drawn + portion)} />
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
