import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { LiveRegion } from '../basics/LiveRegion';
import { tapTolerance } from '../motion/onLongPress';
import { DoubleTapShield } from './DoubleTapShield';
import { EntryView } from './EntryView';
import styles from './navigation.module.css';
import type { AppNavigator } from './navigator';
import { NavigatorContext } from './page';

/** Draws the stack of open pages, sheets and dialogs. Ignores taps while a transition is running. */
export const NavigatorView = observer(function NavigatorView({ navigator }: { navigator: AppNavigator }) {
  useEffect(() => closeOnEscape(navigator), [navigator]);
  useEffect(makeRoomForKeyboard, []);
  useEffect(cancelPressesOnSwipe, []);

  return (
    <NavigatorContext value={navigator}>
      <div className={styles.stack} data-moving={navigator.isMoving || undefined}>
        {navigator.entries.map((entry) => (
          <EntryView key={entry.id} entry={entry} navigator={navigator} />
        ))}
      </div>
      <DoubleTapShield navigator={navigator} />
      <Heading navigator={navigator} />
    </NavigatorContext>
  );
});

const appName = document.title;

/** Announces the current page's heading, and shows it in the browser's tab. */
const Heading = observer(function Heading({ navigator }: { navigator: AppNavigator }) {
  const page = navigator.entries.findLast(({ kind, phase }) => kind === 'page' && phase !== 'leaving');
  const heading = page?.heading;
  useEffect(() => {
    document.title = heading || appName;
  }, [heading]);
  return <LiveRegion>{heading}</LiveRegion>;
});

/** Closes the top sheet or dialog on Escape, if a tap outside may always close it too. */
function closeOnEscape(navigator: AppNavigator): () => void {
  const press = (event: KeyboardEvent) => {
    const { top } = navigator;
    if (event.key !== 'Escape' || event.defaultPrevented || !top || top.kind === 'page') return;
    const { dismissible = true } = top.options;
    if (dismissible === true) navigator.back(true);
  };
  addEventListener('keydown', press);
  return () => removeEventListener('keydown', press);
}

/** Keeps the height of the phone's keyboard in `--keyboard`, and the focused field above it when it opens. */
function makeRoomForKeyboard(): (() => void) | undefined {
  const { visualViewport } = window;
  if (!visualViewport) return undefined;
  let height = 0;
  const setHeight = () => {
    const earlierHeight = height;
    height = Math.max(Math.round(innerHeight - visualViewport.height * visualViewport.scale), 0);
    document.documentElement.style.setProperty('--keyboard', `${height}px`);
    // While the keyboard closes, which can take several steps, the page stays where the user has scrolled it.
    if (height <= earlierHeight) return;
    // iPhones push the whole app up when the keyboard opens, which its new height makes unnecessary.
    scrollTo(0, 0);
    document.activeElement?.scrollIntoView({ block: 'nearest' });
  };
  visualViewport.addEventListener('resize', setHeight);
  return () => visualViewport.removeEventListener('resize', setHeight);
}

/** Cancels a button's press when the finger moves sideways. The browser does so only when it scrolls the page. */
function cancelPressesOnSwipe(): () => void {
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true };
  let finger: PointerEvent | undefined;
  const begin = (event: PointerEvent) => (finger = event.pointerType === 'touch' ? event : undefined);
  const follow = ({ pointerId, clientX }: PointerEvent) => {
    if (pointerId !== finger?.pointerId || Math.abs(clientX - finger.clientX) <= tapTolerance) return;
    finger = undefined;
    // Buttons listen on the document. Drag handlers listen on their element or on the window, so they go on.
    document.dispatchEvent(new PointerEvent('pointercancel', { pointerId }));
  };
  addEventListener('pointerdown', begin, options);
  addEventListener('pointermove', follow, options);
  return () => listening.abort();
}
