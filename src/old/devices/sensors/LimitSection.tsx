import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { editNumber } from '../../../ui/fields/editNumber';
import { type NumberRange, withUnit, writeNumber } from '../../../ui/fields/number';
import type { Colouring } from '../../../ui/fields/NumberEditor';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Section } from '../../../ui/rows/Section';
import { bindSensor } from '../parts/sensorSetting';

interface LimitSectionProps extends HolderProps {
  /** The title of the section, if it differs from that of the limit. */
  heading?: string;
  /** Whether values below the limit mean an alarm, or values above it. */
  limit: 'pm_min' | 'pm_max';
  range: NumberRange & { decimals: number };
  /** The lowest value of the slider. */
  floor?: number;
  colouring?: Colouring;
}

/** The limit of a sensor that has either a lower or an upper one. */
export const LimitSection = observer(function LimitSection(props: LimitSectionProps) {
  const { holder, heading, limit, range, ...look } = props;
  const navigator = useNavigator();
  const bound = bindSensor(holder, limit);
  const { value } = bound;
  const title = translate('Порог оповещения');
  const hint = translate(limit === 'pm_min' ? 'Alarm lower limit' : 'Alarm upper limit');
  const question = { ...range, ...look, decimals: 0, title, hint, value };
  return (
    <Section title={heading ?? title} look="card">
      <PickerRow
        title={title}
        value={value === undefined ? '--' : withUnit(writeNumber(value, range.decimals), range.unit)}
        bound={bound}
        pick={(set) => editNumber(navigator, question, set)}
        needsConnection
        id="device.limit"
      />
    </Section>
  );
});
