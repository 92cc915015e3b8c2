import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { historyLength, type HistoryTime } from '../../core/charts/old/oldHistory';
import { logLine } from '../../core/log/logLine';
import { intervalPresets } from '../../core/model/old/choices';
import { toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { pickDays } from '../../ui/dates/pickDays';
import { pickPeriod } from '../../ui/dates/pickPeriod';
import { timeText } from '../../ui/dates/timeText';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import { showOffer } from '../showOffer';
import { daysText } from './historyTime';
import styles from './PeriodPage.module.css';

interface PeriodPageProps {
  /** The index of the current period in `intervalPresets`, or of the one to use once the user clears his own dates. */
  scale?: number;
  /** The user's own dates, instead of a preset period. */
  from?: Date;
  to?: Date;
  /** Makes all periods available without a paid tariff. */
  isUnlocked?: boolean;
  /** Also offers a calendar; true by default. */
  hasDays?: boolean;
  /** Whether the user's own dates include times of day. */
  hasTimes?: boolean;
  close: (time?: HistoryTime) => void;
}

/** The first period that needs a paid tariff: without one, the cloud keeps only shorter histories. */
const firstPaidPreset = 8;
const freeDays = 14;
const paidDays = 365;

function latestPeriod(scale = 1): { from: Date; to: Date } {
  const to = new Date();
  return { from: new Date(to.getTime() - historyLength(scale)), to };
}

const timesText = (...times: [Date, Date]) => times.map((time) => timeText('moment', toDisplayTime(time))).join(' – ');

/** Lets the user choose and save a preset period, or dates from a calendar, which are saved at once. */
export default observer(function PeriodPage(props: PeriodPageProps) {
  const { isUnlocked, hasDays = true, hasTimes, close, ...initialTime } = props;
  const { hub, navigator } = useServices();
  const { billing } = hub;
  const [ownDates, setOwnDates] = useState(
    initialTime.from && initialTime.to && { from: initialTime.from, to: initialTime.to },
  );
  const [scale, setScale] = useState(initialTime.scale);
  const hasPaid = billing.hasPaidTariff;
  useEffect(() => {
    if (!isUnlocked && !billing.hasPaidTariff)
      billing.load().catch((failure: unknown) => logLine(`Tariff not known: ${failure}`));
  }, [billing, isUnlocked]);

  const pickDates = async () => {
    const picked = hasTimes
      ? await pickPeriod(navigator, ownDates ?? latestPeriod(scale))
      : await pickDays(navigator, { ...ownDates, maxDaysAgo: hasPaid ? paidDays : freeDays });
    if (picked?.from && picked.to) close({ from: picked.from, to: picked.to });
    else if (picked) setOwnDates(undefined);
  };
  const choosePreset = (index: number, isLocked: boolean) => {
    if (isLocked) return void showOffer(navigator);
    setScale(index);
    setOwnDates(undefined);
  };
  const save = () => close(ownDates ?? (scale === undefined ? undefined : { scale }));
  const action = <Button kind="text" label={translate('Save')} onPress={save} id="editor.save" />;
  return (
    <PageFrame bar={<TitleBar title={translate('Time interval')} action={action} />}>
      <div className={styles.page}>
        {hasDays && (
          <Section look="card">
            <Row
              title={translate('Указать период')}
              value={ownDates && (hasTimes ? timesText : daysText)(ownDates.from, ownDates.to)}
              trailing={<Icon name="assets/icons/calendar.svg" size={22} />}
              hidesChevron
              onPress={() => void pickDates()}
              id="period.days"
            />
          </Section>
        )}
        <Section look="card">
          {intervalPresets.map(({ name }, index) => {
            const isLocked = index >= firstPaidPreset && !isUnlocked && !hasPaid;
            const isChosen = !ownDates && index === scale;
            const mark = isLocked ? 'assets/icons/premiumStar.svg' : isChosen && 'check';
            return (
              <Row
                key={name}
                title={<span data-locked={isLocked || undefined}>{translate(name)}</span>}
                trailing={
                  mark && <Icon name={mark} size={20} label={isLocked ? translate('tariff.premium') : undefined} />
                }
                hidesChevron
                isSelected={isChosen}
                onPress={() => choosePreset(index, isLocked)}
                id={`period.${index}`}
              />
            );
          })}
        </Section>
      </div>
    </PageFrame>
  );
});
