import { observer } from 'mobx-react-lite';
import { Activity, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { JournalView } from '../../../controls/journal/JournalView';
import { currentCatalog } from '../../../core/catalog/catalog';
import { availableSections } from '../../../core/catalog/typeFacts';
import { translate } from '../../../core/texts/translate';
import { Segments } from '../../../ui/choices/Segments';
import type { FeedList, TabProps } from '../contents';
import styles from './telemetry.module.css';
import { TelemetryView } from './TelemetryView';

/** The measurements of an object, and its events if there are any. */
export const ObjectFeed = observer(function ObjectFeed(props: TabProps) {
  const { object, tab } = props;
  if (currentCatalog().view(object.type, availableSections).journal) return <BothLists {...props} />;
  return (
    <>
      <h2 className={styles.title}>{tab.title}</h2>
      <TelemetryView object={object} />
    </>
  );
});

/** The hidden list is inactive, and keeps its scroll position. */
function BothLists({ object, wantedTab, onList }: TabProps) {
  const feed = useRef<HTMLDivElement>(null);
  const switcher = useRef<HTMLDivElement>(null);
  const [shownList, setShownList] = useState<FeedList>(wantedTab === 'telemetry' ? 'telemetry' : 'journal');
  /** Where each list was left, if it was shown before. */
  const [positions, setPositions] = useState<Partial<Record<FeedList, number>>>({});
  const targetPosition = useRef<number>(undefined);
  const scroller = () => feed.current!.closest('main')!;

  const switchTo = (list: FeedList) => {
    const top = scroller().scrollTop;
    const listStart = top + feed.current!.getBoundingClientRect().top - switcher.current!.getBoundingClientRect().top;
    targetPosition.current = positions[list] ?? listStart;
    setPositions({ ...positions, [shownList]: top });
    setShownList(list);
  };
  // Scrolls only after a switch: the effect also runs when a covered page returns.
  useLayoutEffect(() => {
    if (targetPosition.current !== undefined) scroller().scrollTop = targetPosition.current;
    targetPosition.current = undefined;
  }, [shownList]);

  useEffect(() => onList?.(shownList), [onList, shownList]);

  const keptView = (list: FeedList, content: ReactNode) =>
    (list === shownList || positions[list] !== undefined) && (
      <Activity key={list} mode={list === shownList ? 'visible' : 'hidden'}>
        {content}
      </Activity>
    );
  return (
    <div ref={feed} className={styles.feed}>
      <div ref={switcher} className={styles.switcher} data-testid="object.feed.switcher">
        <Segments<FeedList>
          label={translate('Show')}
          options={[
            { value: 'journal', label: translate('Object events') },
            { value: 'telemetry', label: translate('Object measurements') },
          ]}
          value={shownList}
          onChange={switchTo}
          id="object.feed"
        />
      </div>
      {keptView('journal', <JournalView objectIds={[object.id]} />)}
      {keptView('telemetry', <TelemetryView object={object} />)}
    </div>
  );
}
