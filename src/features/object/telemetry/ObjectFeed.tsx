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
  const hasEvents = currentCatalog().view(props.object.type, availableSections).journal;
  return hasEvents ? <BothLists {...props} /> : <TelemetryView object={props.object} />;
});

/** The hidden list is inactive, and keeps its scroll position. */
function BothLists({ object, wanted, onList }: TabProps) {
  const feed = useRef<HTMLDivElement>(null);
  const switcher = useRef<HTMLDivElement>(null);
  const [shown, setShown] = useState<FeedList>(wanted === 'telemetry' ? 'telemetry' : 'journal');
  const [positions, setPositions] = useState<Partial<Record<FeedList, number>>>({});
  const target = useRef<number>(undefined);
  const scroller = () => feed.current!.closest('main')!;

  const show = (list: FeedList) => {
    const top = scroller().scrollTop;
    const begin = top + feed.current!.getBoundingClientRect().top - switcher.current!.getBoundingClientRect().top;
    target.current = positions[list] ?? begin;
    setPositions({ ...positions, [shown]: top });
    setShown(list);
  };
  // Scrolls only after a switch: the effect also runs when a covered page returns.
  useLayoutEffect(() => {
    if (target.current !== undefined) scroller().scrollTop = target.current;
    target.current = undefined;
  }, [shown]);

  useEffect(() => onList?.(shown), [onList, shown]);

  const view = (list: FeedList, content: ReactNode) =>
    (list === shown || positions[list] !== undefined) && (
      <Activity key={list} mode={list === shown ? 'visible' : 'hidden'}>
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
          value={shown}
          onChange={show}
          id="object.feed"
        />
      </div>
      {view('journal', <JournalView objectIds={[object.id]} />)}
      {view('telemetry', <TelemetryView object={object} />)}
    </div>
  );
}
