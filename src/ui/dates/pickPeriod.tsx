import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { bind } from '../../core/bound';
import { fromDisplayTime, toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { TitleBar } from '../frames/TitleBar';
import { BackButton } from '../navigation/BackButton';
import type { AppNavigator } from '../navigation/navigator';
import { PageFrame } from '../navigation/PageFrame';
import { Section } from '../rows/Section';
import { DateTimeRow } from './DateTimeRow';
import styles from './pickPeriod.module.css';
import { dayLength } from './timeParts';

interface Period {
  from: Date;
  to: Date;
}

const toMinute = (time: Date, second: number) => fromDisplayTime({ ...toDisplayTime(time), second });

const PeriodPage = observer(function PeriodPage(props: Period & { close: (period?: Partial<Period>) => void }) {
  const { close } = props;
  const [{ from, to }, setPeriod] = useState<Period>(props);

  const chooseToday = () => {
    const begin = fromDisplayTime({ ...toDisplayTime(new Date()), hour: 0, minute: 0, second: 0 });
    close({ from: begin, to: new Date(begin.getTime() + dayLength) });
  };
  const apply = () => close({ from: toMinute(from, 0), to: toMinute(to, 59) });
  const bindMoment = (moment: Date, periodWith: (newMoment: Date) => Period) =>
    bind(
      () => toDisplayTime(moment),
      (time) => setPeriod(periodWith(fromDisplayTime(time))),
    );
  // Moving one end past the other moves both.
  const begin = bindMoment(from, (time) => ({ from: time, to: time > to ? time : to }));
  const end = bindMoment(to, (time) => ({ from: time < from ? time : from, to: time }));
  const backButton = <BackButton label={translate('Cancel')} onPress={() => close()} id="feed.period.back" />;
  return (
    <PageFrame bar={<TitleBar title={translate('Period')} leading={backButton} />}>
      <div className={styles.page}>
        <div className={styles.buttons}>
          <Button kind="pill" label={translate('Today')} onPress={chooseToday} id="feed.period.today" />
          <Button kind="pill" label={translate('Reset')} onPress={() => close({})} id="feed.period.reset" />
          <div className={styles.main}>
            <Button kind="pill" label={translate('Apply')} onPress={apply} id="feed.period.apply" />
          </div>
        </div>
        <Section look="card">
          <DateTimeRow kind="moment" title={translate('dates.begin')} bound={begin} id="feed.period.begin" />
          <DateTimeRow kind="moment" title={translate('dates.end')} bound={end} id="feed.period.end" />
        </Section>
      </div>
    </PageFrame>
  );
});

/**
 * Asks for the start and end of a period, in the time zone that the app shows. Resolves with an empty object for all
 * time, and with undefined on cancel.
 */
export function pickPeriod(navigator: AppNavigator, period: Period): Promise<Partial<Period> | undefined> {
  return navigator.push(PeriodPage, period);
}
