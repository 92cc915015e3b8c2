import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import type { HistoryEntry } from '../../../core/charts/old/legend';
import type { OldHistory } from '../../../core/charts/old/oldHistory';
import { useApp } from '../../../ui/appContext';
import { themeColour } from './historyColours';
import styles from './HistoryLegend.module.css';

interface HistoryLegendProps {
  history: OldHistory;
  /** The time whose values are shown; the latest ones without it. */
  moment?: number;
}

/** The legend of a history, on large cards values above and states below. A tap hides a line or shows it again. */
export const HistoryLegend = observer(function HistoryLegend({ history, moment }: HistoryLegendProps) {
  const { theme } = useApp();
  const entries = history.legendAt(moment);
  const groups = history.isSmall
    ? [entries]
    : [entries.filter(({ isStates }) => !isStates), entries.filter(({ isStates }) => isStates)];
  return (
    <div className={styles.legend}>
      {groups.map(
        (group, index) =>
          group.length > 0 && (
            <div key={index} className={styles.group} data-values={(!history.isSmall && index === 0) || undefined}>
              {group.map((entry) => (
                <Entry key={entry.id} entry={entry} isDark={theme.isDark} onPress={() => history.toggle(entry.id)} />
              ))}
            </div>
          ),
      )}
    </div>
  );
});

function Entry({ entry, isDark, onPress }: { entry: HistoryEntry; isDark: boolean; onPress: () => void }) {
  const { id, name, text, label, marks, isStates, isHidden } = entry;
  const colours = marks.map((mark) => themeColour(mark, isDark));
  return (
    <Button
      className={styles.entry!}
      aria-label={label}
      aria-pressed={!isHidden}
      onPress={onPress}
      data-hidden={isHidden || undefined}
      data-long={text.includes('\n') || undefined}
      data-silent={!(name || text || marks.length || isHidden) || undefined}
      data-testid={`history.line.${id}`}
    >
      {(colours.length ? colours : [undefined]).map((background, index) => (
        <i key={index} style={{ background }} data-states={isStates || undefined} />
      ))}
      {name && <span className={styles.name}>{name}</span>}
      <span className={styles.value}>{text}</span>
    </Button>
  );
}
