import { observer } from 'mobx-react-lite';
import type { Bound } from '../../core/bound';
import { translate } from '../../core/texts/translate';
import { editLimits } from '../../ui/fields/editLimits';
import type { NumberRange } from '../../ui/fields/number';
import { useNavigator } from '../../ui/navigation/page';
import { RangeRow } from '../../ui/rows/RangeRow';
import { Section } from '../../ui/rows/Section';

interface LimitsSectionProps {
  low: Bound<number>;
  high: Bound<number>;
  /** `gap` is the least distance between the two, one step unless given. */
  range: NumberRange & { gap?: number };
  title?: string;
}

/** The two limits of a device, which a page of their own changes. */
export const LimitsSection = observer(function LimitsSection({ low, high, range, title }: LimitsSectionProps) {
  const navigator = useNavigator();
  const { min, max, step, unit, gap = step } = range;
  const heading = title ?? translate('Пороги оповещений');
  const limits = { low: low.value ?? min, high: high.value ?? max };
  const edit = async () => {
    const chosen = await editLimits(navigator, { ...range, ...limits, gap, title: heading });
    // Each is a command of its own.
    if (!chosen) return;
    low.set(chosen.low);
    high.set(chosen.high);
  };
  return (
    <Section title={heading} look="card">
      <RangeRow
        {...limits}
        min={min}
        max={max}
        unit={unit}
        isDisabled={!low.isEnabled}
        whyNot={low.whyNot}
        onPress={() => void edit()}
        id="device.limits"
      />
    </Section>
  );
});
