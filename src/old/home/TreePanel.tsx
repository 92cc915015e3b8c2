import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { ControllerRow } from '../../controls/old/ControllerRow';
import { RecordRow } from '../../controls/old/RecordRow';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { readJsonPath } from '../../core/json/read';
import { OldObjectList, rowKey } from '../../core/lists/old/oldObjectList';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { SystemRecord } from '../../core/model/old/records/systems';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { SearchField } from '../../ui/fields/SearchField';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useRefresh } from '../../ui/lists/useRefresh';
import { useHolder } from '../../ui/navigation/page';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './TreePanel.module.css';

const pollInterval = 60_000;

/** All controllers, including hidden ones, with their devices and programmes. */
class ObjectPanel {
  search = '';
  readonly systemList: OldObjectList;
  private readonly objectLists: readonly OldObjectList[];
  private readonly unfolded = new Set<number>();
  private stopPolling: (() => void) | undefined;

  constructor(
    private readonly app: App,
    { objects }: Hub,
  ) {
    const services = { oldCabinet: app.oldCabinet, objects };
    this.systemList = new OldObjectList(services, 'systems');
    this.objectLists = [
      new OldObjectList(services, 'devices', { sort: ['system'] }),
      new OldObjectList(services, 'programmes'),
    ];
    makeAutoObservable<ObjectPanel, 'objectLists' | 'app' | 'stopPolling'>(this, {
      systemList: false,
      objectLists: false,
      app: false,
      stopPolling: false,
    });
  }

  private get lists(): readonly OldObjectList[] {
    return [this.systemList, ...this.objectLists];
  }

  open(): void {
    this.stopPolling = this.app.foreground.poll(pollInterval, () => {
      if (!this.lists.some(({ isLoading }) => isLoading)) void this.reload();
    });
  }

  close(): void {
    this.stopPolling?.();
    for (const list of this.lists) list.close();
  }

  async reload(isRetry = false): Promise<void> {
    await Promise.all(
      this.lists.map(async (list) => {
        await (isRetry ? list.retry() : list.reload());
        await list.loadRest();
      }),
    );
  }

  get failure(): unknown {
    return this.lists.find((list) => list.failure)?.failure;
  }

  get isLoaded(): boolean {
    return this.lists.every((list) => list.isLoaded);
  }

  get systems(): ObjectHolder[] {
    const systems = this.systemList.items.filter(({ record }) => record instanceof SystemRecord);
    return this.search ? systems.filter((system) => this.hasMatch(system)) : systems;
  }

  /** The objects found by a search, otherwise all if the controller is unfolded. */
  objectsOf(system: ObjectHolder): ObjectHolder[] {
    if (!this.search && !this.unfolded.has(system.id)) return [];
    return this.allObjectsOf(system).filter(({ record }) => this.matchesSearch(record));
  }

  setSearch(text: string): void {
    this.search = text.trim().toLowerCase();
  }

  isUnfolded(system: ObjectHolder): boolean {
    return this.unfolded.has(system.id);
  }

  toggle(system: ObjectHolder): void {
    if (!this.unfolded.delete(system.id)) this.unfolded.add(system.id);
  }

  private hasMatch(system: ObjectHolder): boolean {
    return (
      this.matchesSearch(system.record) || this.allObjectsOf(system).some(({ record }) => this.matchesSearch(record))
    );
  }

  private matchesSearch({ name, json }: ObjectRecord): boolean {
    const ident = readJsonPath(['info', 'ident'], json, 'text') ?? '';
    return [name, ident].some((text) => text.toLowerCase().includes(this.search));
  }

  private allObjectsOf(system: ObjectHolder): ObjectHolder[] {
    const objects = this.objectLists.flatMap(({ items }) => items);
    return objects.filter((object) => object !== system && object.record.systemId === system.record.systemId);
  }
}

interface TreePanelProps {
  hasSearch: boolean;
  /** Called with the object that the user wants to open. */
  close: (record?: ObjectRecord) => void;
}

export default observer(function TreePanel({ hasSearch, close }: TreePanelProps) {
  const app = useApp();
  const hub = useHub();
  const panel = useHolder(() => new ObjectPanel(app, hub));
  const refresh = useRefresh(panel.systemList, () => panel.reload());
  const { systems, failure, isLoaded } = panel;
  const scroller = useRef<HTMLDivElement>(null);
  const search = (text: string) => {
    panel.setSearch(text);
    scroller.current!.scrollTo(0, 0);
  };
  return (
    <div className={styles.panel}>
      {hasSearch && (
        <div className={styles.search}>
          <SearchField onChange={search} id="panel.search" />
        </div>
      )}
      <div ref={scroller} className={styles.scroller}>
        <PullToRefresh onRefresh={refresh}>
          {systems.map((system) => (
            <Branch key={system.id} panel={panel} system={system} onOpen={close} />
          ))}
          {!!failure && (
            <EmptyState icon="alert" title={app.access.failureText(failure)} onRetry={() => void panel.reload(true)} />
          )}
          {!failure && !isLoaded && <Skeleton kind="list" />}
          {isLoaded &&
            !systems.length &&
            (panel.search ? (
              <EmptyState icon="search" title={translate('Nothing found')} />
            ) : (
              <EmptyState icon="search" title={translate('No suitable object')} hint={translate('picker.noSystem')} />
            ))}
        </PullToRefresh>
      </div>
    </div>
  );
});

interface BranchProps {
  panel: ObjectPanel;
  system: ObjectHolder;
  onOpen: (record: ObjectRecord) => void;
}

const Branch = observer(function Branch({ panel, system, onOpen }: BranchProps) {
  const { record } = system;
  const objects = panel.objectsOf(system);
  const isUnfolded = panel.isUnfolded(system);
  return (
    <Section look="card">
      <div className={styles.system}>
        <ControllerRow record={record as SystemRecord} onPress={() => onOpen(record)} />
        {!panel.search && (
          <Button
            kind="round"
            icon={isUnfolded ? 'up' : 'down'}
            label={translate(isUnfolded ? 'Fold: {}' : 'Unfold: {}', record.name)}
            onPress={() => panel.toggle(system)}
            id={`object.${system.id}.expand`}
          />
        )}
      </div>
      {objects.map((object) => (
        <RecordRow
          key={rowKey(object.record)}
          record={object.record}
          floor={object.channels[1]?.record}
          onPress={() => onOpen(object.record)}
        />
      ))}
    </Section>
  );
});
