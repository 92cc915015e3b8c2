import { observer } from 'mobx-react-lite';
import { periodText } from '../../../controls/journal/eventTime';
import { Telemetry, type TelemetryRow } from '../../../core/lists/telemetry';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { clockText, twoDigits } from '../../../core/texts/dateText';
import { toDisplayTime } from '../../../core/texts/displayTime';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { type Chip, Chips } from '../../../ui/choices/Chips';
import { pickPeriod } from '../../../ui/dates/pickPeriod';
import { locale } from '../../../ui/dates/timeText';
import { PageEnd } from '../../../ui/lists/PageEnd';
import { PullToRefresh } from '../../../ui/lists/PullToRefresh';
import { useRefresh } from '../../../ui/lists/useRefresh';
import { useRefreshOnReturn } from '../../../ui/lists/useRefreshOnReturn';
import { useHolder, useNavigator } from '../../../ui/navigation/page';
import { Section } from '../../../ui/rows/Section';
import { EmptyState } from '../../../ui/states/EmptyState';
import { ProgressLine } from '../../../ui/states/ProgressLine';
import { Skeleton } from '../../../ui/states/Skeleton';
import { chooseParameters } from './chooseParameters';
import { describePoint, measuredLines } from './measuredLines';
import styles from './telemetry.module.css';

/** Lists the measurements of an object by time, with a heading for each day. */
export const TelemetryView = observer(function TelemetryView({ object }: { object: CloudObject }) {
  const { newCabinet } = useApp();
  const telemetry = useHolder(
    () => new Telemetry(object.id, (params) => newCabinet.v3Call('telemetry', 'GET', params)),
  );
  useRefreshOnReturn(() => telemetry.renew());
  const refresh = useRefresh(telemetry);
  return (
    <PullToRefresh onRefresh={refresh}>
      <Filters object={object} telemetry={telemetry} />
      <Rows object={object} telemetry={telemetry} />
    </PullToRefresh>
  );
});

interface ListProps {
  object: CloudObject;
  telemetry: Telemetry;
}

const Filters = observer(function Filters({ object, telemetry }: ListProps) {
  const navigator = useNavigator();
  const { query, period } = telemetry;
  const { from, lines, isOldestFirst } = query;

  const choosePeriod = async () => {
    const chosen = await pickPeriod(navigator, period);
    if (chosen) await telemetry.setQuery({ from: chosen.from, to: chosen.to });
  };
  const chooseLines = async () => {
    const chosen = await chooseParameters(navigator, object, lines);
    const isSame = chosen?.length === lines.length && chosen.every((line) => lines.includes(line));
    if (chosen && !isSame) await telemetry.setQuery({ lines: chosen });
  };

  const chips: (Chip | false)[] = [
    {
      id: 'telemetry.period',
      label: translate('Period'),
      icon: 'qci-date-time',
      isSelected: !!from,
      hasChevron: true,
      onPress: () => void choosePeriod(),
    },
    (measuredLines(object)?.order.length ?? 0) > 1 && {
      id: 'telemetry.lines',
      label: lines.length ? `${translate('Parameters')} (${lines.length})` : translate('All parameters'),
      icon: 'ChartLine',
      isSelected: lines.length > 0,
      hasChevron: true,
      onPress: () => void chooseLines(),
    },
    {
      id: 'telemetry.order',
      label: translate(isOldestFirst ? 'Oldest first' : 'Newest first'),
      icon: isOldestFirst ? 'qci-sort-ascending' : 'qci-sort-descending',
      isSelected: isOldestFirst,
      onPress: () => void telemetry.setQuery({ isOldestFirst: !isOldestFirst }),
    },
  ];
  return (
    <>
      <Chips chips={chips.filter((chip) => chip !== false)} />
      <p className={styles.period}>{periodText(period)}</p>
    </>
  );
});

const Rows = observer(function Rows({ object, telemetry }: ListProps) {
  const { rows, isLoaded, isLoading, failure } = telemetry;
  const rowsByDay = new Map<string, TelemetryRow[]>();
  for (const row of rows) {
    const day = dayText(row.time);
    const dayRows = rowsByDay.get(day);
    if (dayRows) dayRows.push(row);
    else rowsByDay.set(day, [row]);
  }
  return (
    <div className={styles.list} data-testid="telemetry.list">
      {!isLoaded && !failure && <Skeleton kind="cards" />}
      {isLoaded && !rows.length && !failure && (
        <div data-testid="telemetry.empty">
          <EmptyState icon="ChartLine" title={translate('No data')} />
        </div>
      )}
      {Array.from(rowsByDay, ([day, rowsOfDay]) => (
        <Section key={day} look="card" title={day}>
          {rowsOfDay.map((row) => (
            <Moment key={row.time.getTime()} object={object} row={row} />
          ))}
        </Section>
      ))}
      <ProgressLine isBusy={isLoaded && isLoading} />
      <PageEnd list={telemetry} distance={240} failureTitle={translate('Error')} retryId="telemetry.retry" />
    </div>
  );
});

const Moment = observer(function Moment({ object, row: { time, points } }: { object: CloudObject; row: TelemetryRow }) {
  const { theme } = useApp();
  const displayTime = toDisplayTime(time);
  return (
    <div className={styles.row}>
      <time>{`${clockText(displayTime)}:${twoDigits(displayTime.second)}`}</time>
      <ul>
        {points.map((point, at) => {
          const { name, text, colour, isState } = describePoint(object, point, theme.isDark);
          return (
            <li key={at}>
              <i style={{ background: colour }} />
              <span>{name}</span>
              <b style={isState ? { color: colour } : undefined}>{text}</b>
            </li>
          );
        })}
      </ul>
    </div>
  );
});

/** "5 Mar 2026", in the user's time zone. */
function dayText(time: Date): string {
  const { year, month, day } = toDisplayTime(time);
  const format = new Intl.DateTimeFormat(locale(), {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
    timeZone: 'UTC',
  });
  return format.format(Date.UTC(year, month - 1, day));
}
