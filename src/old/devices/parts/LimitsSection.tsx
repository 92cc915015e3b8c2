import { observer } from 'mobx-react-lite';
import type { Bound } from '../../../core/bound';
import { translate } from '../../../core/texts/translate';
import { editLimits } from '../../../ui/fields/editLimits';
import type { NumberRange } from '../../../ui/fields/number';
import { useNavigator } from '../../../ui/navigation/page';
import { RangeRow } from '../../../ui/rows/RangeRow';
import { Section } from '../../../ui/rows/Section';

interface LimitsProps {
  low: Bound<number>;
  high: Bound<number>;
  /** `gap` is the minimum distance between the limits, by default one step. */
  range: NumberRange & { gap?: number };
  /** Where the row's scale ends, if not at `range.max`. */
  scaleEnd?: number;
  title?: string;
}

const defaultTitle = () => translate('Пороги оповещений');

/** A section with the two limits of a device, which are edited on a separate page. */
export const LimitsSection = ({ title = defaultTitle(), ...limits }: LimitsProps) => (
  <Section title={title} look="card">
    <LimitsRow {...limits} heading={title} />
  </Section>
);

/** The row of two limits, to stand among other rows. Without `title`, only the editor's page has a heading. */
export const LimitsRow = observer(function LimitsRow(props: LimitsProps & { heading?: string }) {
  const { low, high, range, scaleEnd = range.max, title, heading = title ?? defaultTitle() } = props;
  const navigator = useNavigator();
  const { min, step, unit, gap = step } = range;
  const readLimits = () => ({ low: low.value, high: high.value });
  const edit = () =>
    editLimits(navigator, { ...range, read: readLimits, gap, title: heading }, (limits) => {
      // Each limit is sent as a separate command.
      if (limits.low !== undefined) low.set(limits.low);
      if (limits.high !== undefined) high.set(limits.high);
    });
  return (
    <RangeRow
      {...readLimits()}
      title={title}
      min={min}
      max={scaleEnd}
      unit={unit}
      isDisabled={!low.isEnabled}
      whyNot={low.whyNot}
      onPress={edit}
      id="device.limits"
    />
  );
});
