import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Heard } from '../basics/Heard';
import { EntryView } from './EntryView';
import styles from './navigation.module.css';
import type { AppNavigator } from './navigator';
import { NavigatorContext } from './page';
import { Shield } from './Shield';

/** Everything that is open, each above the last. While something moves, taps hit nothing. */
export const NavigatorView = observer(function NavigatorView({ navigator }: { navigator: AppNavigator }) {
  useEffect(() => {
    const leaveByKey = (event: KeyboardEvent) => {
      const { top } = navigator;
      if (event.key !== 'Escape' || event.defaultPrevented || !top || top.kind === 'page') return;
      const { dismissible = true } = top.options;
      if (dismissible === true) navigator.back(true);
    };
    addEventListener('keydown', leaveByKey);
    return () => removeEventListener('keydown', leaveByKey);
  }, [navigator]);

  useEffect(() => {
    const { visualViewport, document } = window;
    if (!visualViewport) return;
    const makeRoom = () => {
      const covered = Math.round(innerHeight - visualViewport.height * visualViewport.scale);
      document.documentElement.style.setProperty('--keyboard', `${Math.max(covered, 0)}px`);
    };
    visualViewport.addEventListener('resize', makeRoom);
    return () => visualViewport.removeEventListener('resize', makeRoom);
  }, []);

  useEffect(cancelPressesByStrokes, []);

  return (
    <NavigatorContext value={navigator}>
      <div className={styles.stack} data-moving={navigator.isMoving || undefined}>
        {navigator.entries.map((entry) => (
          <EntryView key={entry.id} entry={entry} navigator={navigator} />
        ))}
      </div>
      <Shield navigator={navigator} />
      <Heading navigator={navigator} />
    </NavigatorContext>
  );
});

const appName = document.title;

/** Tells which page is open. */
const Heading = observer(function Heading({ navigator }: { navigator: AppNavigator }) {
  const page = navigator.entries.findLast(({ kind, phase }) => kind === 'page' && phase !== 'leaving');
  const heading = page?.heading;
  useEffect(() => {
    document.title = heading || appName;
  }, [heading]);
  return <Heard>{heading}</Heard>;
});

/** A finger that trembles by less still taps. */
const slack = 10;

/** The browser takes no strokes sideways, so it doesn't say either that what lies under them isn't pressed any more. */
function cancelPressesByStrokes(): () => void {
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true };
  let finger: PointerEvent | undefined;
  const begin = (event: PointerEvent) => (finger = event.pointerType === 'touch' ? event : undefined);
  const follow = ({ pointerId, clientX }: PointerEvent) => {
    if (pointerId !== finger?.pointerId || Math.abs(clientX - finger.clientX) <= slack) return;
    finger = undefined;
    // Buttons listen there; what follows the finger listens at itself or at the window, and goes on.
    document.dispatchEvent(new PointerEvent('pointercancel', { pointerId }));
  };
  addEventListener('pointerdown', begin, options);
  addEventListener('pointermove', follow, options);
  return () => listening.abort();
}
