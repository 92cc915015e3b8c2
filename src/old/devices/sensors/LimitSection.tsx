import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { translate } from '../../../core/texts/translate';
import { editNumber } from '../../../ui/fields/editNumber';
import { type NumberRange, withUnit, writeNumber } from '../../../ui/fields/number';
import type { Colouring } from '../../../ui/fields/NumberEditor';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Section } from '../../../ui/rows/Section';
import { bindSensor } from '../parts/sensorSetting';

interface LimitSectionProps extends HolderProps {
  /** Of the section, if not that of the limit. */
  heading?: string;
  /** Whether it means alarm to fall below the limit, or to rise above it. */
  limit: 'pm_min' | 'pm_max';
  range: NumberRange & { decimals: number };
  /** The slider goes no lower. */
  floor?: number;
  colouring?: Colouring;
}

/** The one limit of a sensor that means alarm on one side only. */
export const LimitSection = observer(function LimitSection(props: LimitSectionProps) {
  const { holder, heading, limit, range, ...look } = props;
  const navigator = useNavigator();
  const bound = bindSensor(holder, limit);
  const { value } = bound;
  const title = translate('Порог оповещения');
  const hint = translate(limit === 'pm_min' ? 'Alarm lower limit' : 'Alarm upper limit');
  const question = { ...range, ...look, decimals: 0, title, hint, value: value ?? range.min };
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
