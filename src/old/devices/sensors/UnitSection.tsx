import { observer } from 'mobx-react-lite';
import type { Bound } from '../../../core/bound';
import { translate } from '../../../core/texts/translate';
import { CommittedField } from '../../../ui/fields/CommittedField';
import type { InputFilter } from '../../../ui/fields/inputFilters';
import { Section } from '../../../ui/rows/Section';

interface UnitSectionProps {
  bound: Bound<string>;
  filter?: InputFilter;
}

/** Edits the unit of a sensor's values: it measures a current or a voltage, which can stand for any quantity. */
export const UnitSection = observer(function UnitSection({ bound, filter }: UnitSectionProps) {
  const title = translate('Единицы измерения');
  return (
    <Section title={title} look="card">
      <CommittedField
        look="row"
        placeholder={title}
        text={bound.value ?? ''}
        onCommit={(unit) => bound.set(unit)}
        filter={filter}
        enterKeyHint="done"
        autoComplete="off"
        id="device.unit"
      />
    </Section>
  );
});
