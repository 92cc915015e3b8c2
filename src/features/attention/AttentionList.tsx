import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { showFailure } from '../../controls/showFailure';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import type { Lists } from '../../core/lists/lists';
import { AttentionObjects } from '../../core/lists/objectLists';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import { ActionList } from '../../ui/choices/ActionList';
import { useHolder } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { useWhenConnected } from '../../ui/useWhenConnected';
import styles from './attention.module.css';
import { AttentionRow } from './AttentionRow';
import { type AttentionGroup, attentionGroups, namesOf } from './groups';

const minute = 60_000;

/** Keeps the list up to date with a v3 server, which reports only how many objects need attention. */
function useReloads(list: AttentionObjects): void {
  const { newCabinet, foreground } = useApp();
  const { accountFeed } = useHub();
  useEffect(() => {
    if (newCabinet.version === 'v4') return undefined;
    const reload = () => {
      if (foreground.isActive && list.isLoaded && !list.isLoading) void list.reload();
    };
    const stopPolling = foreground.poll(minute, reload);
    const stopWatching = reaction(() => accountFeed.attention, reload);
    return () => {
      stopPolling();
      stopWatching();
    };
  }, [list, newCabinet, foreground, accountFeed]);
}

/** The objects that the user has hidden from the list, if the catalog has settings for that. For an observer. */
function useHiding() {
  const { notices } = useApp();
  const { userSettings } = useHub();
  const settings = catalogIfLoaded()?.attention;
  const hiddenIds = new Set(settings && userSettings.hiddenObjects(settings.hiddenPath));
  const toggle = async ({ id }: CloudObject) => {
    if (!settings || userSettings.isBusy(`appearance.frontend.${settings.hiddenPath}`)) return;
    try {
      await userSettings.hideObject(settings.hiddenPath, id, !hiddenIds.has(id));
    } catch (failure) {
      showFailure(notices, failure);
    }
  };
  const canShowHidden = settings && userSettings.get(`appearance.frontend.${settings.hiddenRowPath}`) !== 'none';
  return { canHide: !!settings, canShowHidden, hiddenIds, toggle };
}

interface AttentionListProps {
  lists: Lists;
  onPick: (object: CloudObject) => void;
}

/** The objects that need attention, the most severe first. The user can hide some of them. */
export const AttentionList = observer(function AttentionList({ lists, onPick }: AttentionListProps) {
  const list = useHolder(() => new AttentionObjects(lists.feeds));
  useReloads(list);
  const { canHide, canShowHidden, hiddenIds, toggle } = useHiding();
  const [isChoosing, setChoosing] = useState(false);
  const [areHiddenOpen, setHiddenOpen] = useState(false);

  const { items, isLoaded, failure } = list;
  if (!isLoaded && !failure)
    return (
      <p className={styles.note}>
        <Spinner label={translate('Loading')} />
      </p>
    );
  if (!isLoaded) return <FailedLoad list={list} />;
  if (!items.length)
    return (
      <>
        <OfflineNote isShown={list.isLost} />
        <p className={styles.note}>{catalogText('app.attentionNone')}</p>
      </>
    );

  const hiddenObjects = items.filter(({ id }) => hiddenIds.has(id));
  const visibleObjects = items.filter(({ id }) => !hiddenIds.has(id));
  const groups = attentionGroups(isChoosing ? items : visibleObjects, items);
  const names = namesOf(items);
  const rowOf = (object: CloudObject) => (
    <AttentionRow
      key={object.id}
      object={object}
      name={names.get(object.id)!}
      isHidden={hiddenIds.has(object.id)}
      isChoosing={isChoosing}
      onPress={isChoosing ? toggle : onPick}
    />
  );
  return (
    <div className={styles.list} data-testid="attention.list">
      <OfflineNote isShown={list.isLost} />
      <header className={styles.head}>
        <p>
          {catalogText(isChoosing ? 'app.attentionChooseHint' : 'app.attentionTotal', { count: visibleObjects.length })}
        </p>
        {canHide && (
          <Button
            kind="round"
            icon={isChoosing ? 'check' : 'qci-eye-closed'}
            label={catalogText(isChoosing ? 'app.attentionChooseDone' : 'app.attentionChoose')}
            isSelected={isChoosing}
            onPress={() => setChoosing(!isChoosing)}
            id="attention.choose"
          />
        )}
      </header>
      {groups.map((group) => (
        <Group key={group.key} group={group} rowOf={rowOf} />
      ))}
      {canShowHidden && !isChoosing && hiddenObjects.length > 0 && (
        <div className={styles.group}>
          <Section look="card">
            <Row
              title={catalogText('app.attentionHidden')}
              value={hiddenObjects.length}
              leading={areHiddenOpen ? 'up' : 'down'}
              isSelected={areHiddenOpen}
              hidesChevron
              onPress={() => setHiddenOpen(!areHiddenOpen)}
              id="attention.hidden"
            />
            {areHiddenOpen && hiddenObjects.map(rowOf)}
          </Section>
        </div>
      )}
    </div>
  );
});

/** Says why the list is missing. A tap loads it again. */
const FailedLoad = observer(function FailedLoad({ list }: { list: AttentionObjects }) {
  const { access } = useApp();
  const retry = () => list.reload();
  useWhenConnected(() => void retry());
  return (
    <div className={styles.failure}>
      <ActionList
        items={[
          {
            label: catalogText('app.listFailed'),
            subtitle: access.failureText(list.failure),
            icon: 'qelvo-icon-rotate',
            onPress: retry,
            id: 'attention.retry',
          },
        ]}
      />
    </div>
  );
});

interface GroupProps {
  group: AttentionGroup;
  rowOf: (object: CloudObject) => ReactNode;
}

/** The objects of one severity, with a card for each controller. */
const Group = observer(function Group({ group: { key, label, count, systems }, rowOf }: GroupProps) {
  return (
    <section className={styles.group} data-group={key}>
      <h2 className={styles.title}>
        {catalogText(label)}
        <span className={styles.count}>{count}</span>
      </h2>
      {systems.map(({ id, name, members }) => (
        <Section key={id} look="card" title={name}>
          {members.map(rowOf)}
        </Section>
      ))}
    </section>
  );
});
