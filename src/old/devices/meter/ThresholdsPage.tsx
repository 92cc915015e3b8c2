import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { adapted } from '../../../core/bound';
import { meterPhases } from '../../../core/model/old/meterPhases';
import { translate } from '../../../core/texts/translate';
import { type NumberRange, writeDecimal } from '../../../ui/fields/number';
import { pickNumber } from '../../../ui/fields/pickNumber';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { RecordScope } from '../parts/RecordScope';
import { bindNotice } from './meterSetting';

const monthGroup = 'month_expense';
const maxLimit = 100_000;

/** The limits at which an electricity meter notifies the user: of a month's consumption, and of each phase's power. */
export default observer(function ThresholdsPage({ holder }: HolderProps) {
  const limitOf = (phase: string, key: 'min' | 'max') => bindNotice(holder, phase, key, 'number').value;
  return (
    <PageFrame bar={<TitleBar title={translate('Notification settings')} />}>
      <RecordScope holder={holder}>
        <Section title={translate('Notification settings')} look="card">
          <NoticeRow holder={holder} group={monthGroup} title={translate('Потребление за текущий месяц')} />
          <LimitRow holder={holder} group={monthGroup} limit="max" min={0} max={maxLimit} />
        </Section>
        {meterPhases(holder.record).map(({ key, letter }) => (
          <Section key={key} title={translate(`Фаза ${letter}`)} look="card">
            <NoticeRow holder={holder} group={key} title={translate('Мощность')} />
            <LimitRow
              holder={holder}
              group={key}
              limit="max"
              min={Math.max(0, (limitOf(key, 'min') ?? -1) + 1)}
              max={maxLimit}
            />
            <LimitRow
              holder={holder}
              group={key}
              limit="min"
              min={0}
              max={Math.min(maxLimit, (limitOf(key, 'max') ?? maxLimit) - 1)}
            />
          </Section>
        ))}
      </RecordScope>
    </PageFrame>
  );
});

interface GroupProps extends HolderProps {
  group: string;
}

const NoticeRow = observer(function NoticeRow({ holder, group, title }: GroupProps & { title: string }) {
  const bound = bindNotice(holder, group, 'notifications', 'boolean');
  return <SwitchRow title={title} bound={bound} needsConnection id={`meter.${group}.notice`} />;
});

interface LimitRowProps extends GroupProps, Pick<NumberRange, 'min' | 'max'> {
  limit: 'min' | 'max';
}

/** One limit of a group. It is disabled if the other limit leaves no room for it. */
const LimitRow = observer(function LimitRow({ holder, group, limit, min, max }: LimitRowProps) {
  const navigator = useNavigator();
  const bound = bindNotice(holder, group, limit, 'number');
  const { value } = bound;
  const unit = translate(group === monthGroup ? ' кВт·ч' : ' кВт').trim();
  const title = translate(limit === 'max' ? 'Верхний порог, {}' : 'Нижний порог, {}', unit);
  return (
    <PickerRow
      title={title}
      value={value === undefined ? '--' : writeDecimal(value)}
      bound={adapted(bound, { isEnabled: min <= max })}
      pick={() => pickNumber(navigator, { title, value, min, max, step: 1, decimals: 2 })}
      needsConnection
      id={`meter.${group}.${limit}`}
    />
  );
});
