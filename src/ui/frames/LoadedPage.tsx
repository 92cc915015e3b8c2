import { observer } from 'mobx-react-lite';
import { type ReactNode, useContext, useEffect, useEffectEvent } from 'react';
import type { Loading } from '../../core/loading';
import { translate } from '../../core/texts/translate';
import { useApp } from '../appContext';
import { Button } from '../basics/Button';
import { PullToRefresh } from '../lists/PullToRefresh';
import { EntryContext, useNavigator, usePage } from '../navigation/page';
import { PageFrame } from '../navigation/PageFrame';
import { EmptyState } from '../states/EmptyState';
import { ErrorBox } from '../states/ErrorBox';
import { ProgressLine } from '../states/ProgressLine';
import { Skeleton } from '../states/Skeleton';
import { useTaskRunner } from '../useTaskRunner';
import { TitleBar } from './TitleBar';

const pollInterval = 3000;

interface LoadedPageProps<T> {
  title: string;
  source: Loading<T>;
  /** Whether the value is still changing. If so, the cloud is polled while nothing lies over the page. */
  needsPolling?: (value: T) => boolean;
  /** Saves the edited value, and shows its failures itself. The page closes if it succeeds. */
  save?: () => Promise<unknown>;
  /** Whether the value is being saved, even if not by the page's button. */
  isSaving?: boolean;
  children: (value: T) => ReactNode;
  /** Shown below, even while loading. */
  below?: ReactNode;
}

/** A page that loads its value from the cloud when it opens and when it is pulled down. */
export const LoadedPage = observer(function LoadedPage<T>(props: LoadedPageProps<T>) {
  const { title, source, save, children, below } = props;
  const { access } = useApp();
  const { state, value, error } = source;
  const isChanging = value !== undefined && !!props.needsPolling?.(value);
  // Each poll resets `state`, which would make the error message flicker.
  const hasFailed = state === 'failed' || (isChanging && error !== undefined);
  const isEdited = !!save && value !== undefined;
  useFreshValue(source, isEdited, isChanging);
  const navigator = useNavigator();
  const entry = useContext(EntryContext);
  // `save` shows its failures itself.
  const { isBusy, run } = useTaskRunner(() => {});
  const isSaving = isBusy || props.isSaving;
  const saveAndClose = () => save && void run(save, () => entry && navigator.close(entry));
  const retry = () => loadAgain(source);
  const bar = (
    <>
      <TitleBar
        title={title}
        action={
          isEdited && (
            <Button kind="text" label={translate('Save')} isBusy={isSaving} onPress={saveAndClose} id="editor.save" />
          )
        }
      />
      <ProgressLine isBusy={state === 'loading'} />
    </>
  );
  return (
    <PageFrame bar={bar}>
      <PullToRefresh onRefresh={() => source.load()}>
        {value !== undefined ? (
          <>
            {hasFailed && <ErrorBox text={access.failureText(error)} onRetry={retry} isByHand={isEdited} />}
            {/* An edit would be lost when the page closes. */}
            <div inert={isSaving}>
              <LoadedContent value={value} draw={children} />
            </div>
          </>
        ) : state === 'failed' ? (
          <EmptyState icon="alert" title={access.failureText(error)} onRetry={retry} />
        ) : (
          <Skeleton kind="settings" rows={3} />
        )}
        {/* A sign-out would cut the save off. */}
        <div inert={isSaving}>{below}</div>
      </PullToRefresh>
    </PageFrame>
  );
});

/** Loads the value when the page opens, and polls it while it is still changing and nothing lies over the page. */
function useFreshValue(source: Loading<unknown>, isEdited: boolean, isChanging: boolean): void {
  const { foreground } = useApp();
  const { isTop } = usePage();
  const load = useEffectEvent(() => {
    if (!isEdited) void source.load();
  });
  // Runs again when the page is uncovered, unless that would overwrite the user's changes.
  useEffect(() => load(), [source]);
  useEffect(
    () => (isChanging && isTop ? foreground.poll(pollInterval, () => loadAgain(source)) : undefined),
    [source, foreground, isChanging, isTop],
  );
}

function loadAgain(source: Loading<unknown>): void {
  if (source.state !== 'loading') void source.load();
}

const LoadedContent = observer(function LoadedContent<T>({ value, draw }: { value: T; draw: (value: T) => ReactNode }) {
  return draw(value);
});
