import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { LiveHistory } from '../../core/charts/liveHistory';
import { boardPeriods, type ChartPeriod, chartPeriods, PeriodHistory } from '../../core/charts/periodHistory';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { type MenuEntry, PopupMenu } from '../../ui/choices/PopupMenu';
import { Icon } from '../../ui/icons/Icon';
import type { ChartOptions } from './chartOptions';
import styles from './ChartToolbar.module.css';
import { momentText } from './momentText';

interface ChartToolbarProps {
  chart: PeriodHistory | LiveHistory;
  options: ChartOptions;
  isFull: boolean;
  onPeriod: (period: ChartPeriod) => void;
  /** Switches to live data; if missing, that isn't offered. */
  onLive?: () => void;
  /** Opens or closes the full screen. */
  onFull: () => void;
}

/** The buttons and menus of a chart. */
export const ChartToolbar = observer(function ChartToolbar(props: ChartToolbarProps) {
  const { chart, isFull, onFull } = props;
  const [isAdding, setAdding] = useState(false);
  const isEnabled = chart instanceof LiveHistory || chart.state !== 'loading';
  const loadEarlier = (history: PeriodHistory) => {
    setAdding(true);
    void history.loadEarlier().then(() => setAdding(false));
  };
  return (
    <div className={styles.bar} data-full={isFull || undefined}>
      {chart instanceof PeriodHistory && (
        <Button
          kind="round"
          icon="qelvo-icon-clock-rotate-left"
          label={translate('Earlier data')}
          isBusy={isAdding}
          isDisabled={(!isEnabled && !isAdding) || !chart.version}
          onPress={() => loadEarlier(chart)}
          id="periodChart.loadEarlier"
        />
      )}
      <PeriodMenu {...props} isEnabled={isEnabled} />
      <Button
        kind="round"
        icon={`assets/icons/${isFull ? 'collapse' : 'expand'}.svg`}
        label={translate(isFull ? 'Back' : 'Full screen')}
        isDisabled={!isFull && !isEnabled}
        onPress={onFull}
        id={isFull ? 'periodChart.exitFullscreen' : 'periodChart.fullscreen'}
      />
      <OptionMenu {...props} isEnabled={isEnabled} />
    </div>
  );
});

type MenuProps = ChartToolbarProps & { isEnabled: boolean };

const PeriodMenu = observer(function PeriodMenu({ chart, isEnabled, onPeriod, onLive }: MenuProps) {
  const isLive = chart instanceof LiveHistory;
  const periods = chart.lines?.kind === 'board' ? boardPeriods : chartPeriods;
  const liveEntry: MenuEntry = {
    id: 'periodChart.period.online',
    label: translate('Online'),
    isSelected: isLive,
    onPress: () => isLive || onLive?.(),
  };
  const entries = periods.map((period) => ({
    id: `periodChart.period.${period.name}`,
    label: translate(period.name),
    isSelected: !isLive && chart.period === period,
    onPress: () => onPeriod(period),
  }));
  const periodLabel = isLive ? translate('Online') : periodRangeText(chart);
  return (
    <PopupMenu
      label={translate('Period')}
      button={
        <Pressable
          className={styles.period!}
          isPending={!isEnabled}
          aria-label={`${translate('Period')}: ${periodLabel}`}
          data-testid="periodChart.periodButton"
        >
          <span>{periodLabel}</span>
          <Icon name="down" size={18} />
        </Pressable>
      }
      groups={[isLive || onLive ? [liveEntry, ...entries] : entries]}
    />
  );
});

/** The name of the period, or the time range of the chart. */
function periodRangeText({ period, from, to }: PeriodHistory): string {
  if (period) return translate(period.name);
  return [from, to].map((moment) => momentText(moment, to - from >= 24 * 3_600_000)).join(' – ');
}

interface OptionEntry {
  id: string;
  label: string;
  name: Parameters<ChartOptions['toggle']>[0];
  isOffered: boolean;
}

const OptionMenu = observer(function OptionMenu({ chart, options, isEnabled }: MenuProps) {
  const lines = [...chart.graph.series.values()];
  const hasValues = lines.some(({ kind }) => kind === 'line');
  const hasCorridor = chart instanceof PeriodHistory && lines.some((line) => line.kind === 'line' && line.isCorridor);
  const allOptions: OptionEntry[] = [
    { id: 'band', label: translate('Min/max'), name: 'hasBand', isOffered: hasCorridor },
    { id: 'average', label: translate('Show average'), name: 'hasAverage', isOffered: hasValues },
    {
      id: 'stateSummary',
      label: translate('State summary'),
      name: 'hasSummary',
      isOffered: !hasValues && lines.length > 0,
    },
    {
      id: 'onlyNotableSensors',
      label: catalogText('app.timelineOnlyNotable'),
      name: 'isOnlyNotable',
      isOffered: chart.hasForeignLanes,
    },
  ];
  const offeredOptions = allOptions.filter(({ isOffered }) => isOffered);
  if (!offeredOptions.length) return null;
  return (
    <PopupMenu
      label={translate('Chart menu')}
      button={{
        kind: 'round',
        icon: 'SlidersHorizontal',
        label: translate('Chart menu'),
        isSelected: offeredOptions.some(({ name }) => options[name]),
        isDisabled: !isEnabled,
        id: 'periodChart.options.trigger',
      }}
      // One group each, since the options are independent.
      groups={offeredOptions.map(({ id, label, name }) => [
        {
          id: `periodChart.options.${id}`,
          label,
          isSelected: options[name],
          onPress: () => options.toggle(name),
        },
      ])}
    />
  );
});
