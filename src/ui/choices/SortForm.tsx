import { CheckRow } from '../rows/CheckRow';
import { Section } from '../rows/Section';
import { FoldingSection } from './FoldingSection';

export interface SortOption {
  title: string;
  isOn: boolean;
}

export interface SortGroup {
  /** A group without one always shows its options. */
  title?: string;
  options: readonly SortOption[];
}

interface SortFormProps {
  groups: readonly SortGroup[];
  onChange: (groups: SortGroup[]) => void;
}

/** Checkboxes for what a list is sorted by. */
export function SortForm({ groups, onChange }: SortFormProps) {
  return groups.map((group, groupIndex) => {
    const { title, options } = group;
    const rows = () =>
      options.map((option, optionIndex) => (
        <CheckRow
          key={option.title}
          title={option.title}
          isChecked={option.isOn}
          onChange={(isOn) =>
            onChange(groups.with(groupIndex, { ...group, options: options.with(optionIndex, { ...option, isOn }) }))
          }
        />
      ));
    return title ? (
      <FoldingSection key={title} title={title}>
        {rows}
      </FoldingSection>
    ) : (
      <Section key={groupIndex} look="card">
        {rows()}
      </Section>
    );
  });
}
