import { TimeoutFailure } from '../core/api/errors';
import { objectStatus, objectStatusText } from '../core/catalog/binding/status';
import type { Tone } from '../core/catalog/catalog';
import type { JsonMap } from '../core/json/json';
import { readJsonPath } from '../core/json/read';
import type { ListKind } from '../core/lists/objectLists';
import { logLine } from '../core/log/logLine';
import type { CloudObject } from '../core/objects/cloudObject';
import { Queue } from '../core/settings/storing';
import { withTimeout } from '../core/turns';
import type { HomeWidget } from '../platform/homeWidget';
import type { Services } from '../ui/services';

/** The values of one object. Each goes into a list of its own. */
interface WidgetRow {
  names: string;
  states: string;
  statesNumbers: string;
  types: string;
  /** Begins with the alpha channel. Undefined in the old cabinet. */
  stateColors?: string;
}

const listNames = ['names', 'states', 'statesNumbers', 'types', 'stateColors'] as const;
const colours: Record<Tone, string> = {
  success: '#00aa6f',
  danger: '#de3b3d',
  warning: '#e49e22',
  info: '#0072b0',
  muted: '#787066',
};
const pageTimeout = 30_000;

/** Keeps the phone's home-screen widget up to date while somebody is signed in. */
export class WidgetFeed {
  private currentUpdate: Promise<void> | undefined;
  private readonly writeQueue = new Queue();
  private isOver = false;

  constructor(
    private readonly widget: HomeWidget,
    private readonly services: Pick<Services, 'app' | 'hub'>,
  ) {}

  /** Updates the widget. Calls during an update get the same promise. */
  refresh(): Promise<void> {
    this.currentUpdate ??= this.update().finally(() => (this.currentUpdate = undefined));
    return this.currentUpdate;
  }

  /** Clears the widget, and ends all updates. */
  async close(): Promise<void> {
    this.isOver = true;
    await this.writeQueue.run(() => this.widget.clear());
  }

  private async update(): Promise<void> {
    const { theme, access, platform } = this.services.app;
    const { lifecycle } = platform;
    // Requests need the foreground. An app that is there already isn't woken, so that it notices when it is left.
    const endWork = lifecycle.isActive ? undefined : lifecycle.keepActive?.();
    try {
      await this.showValues({ refreshBegin: true, brand: theme.brand.key });
      const isNew = access.cabinet === 'new';
      const cloudOk = isNew || (await this.areAllOnline());
      const rows = isNew ? await this.readObjects() : await this.readFavourites();
      await this.showValues({ ...valuesOf(rows), cloudOk, backEndError: false, refreshBegin: false });
    } catch (failure) {
      logLine(`Widget not refreshed: ${failure}`);
      await this.showValues({ backEndError: true, refreshBegin: false });
    } finally {
      endWork?.();
    }
  }

  private showValues(values: Parameters<HomeWidget['show']>[0]): Promise<void> {
    return this.writeQueue.run(async () => {
      if (!this.isOver) await this.widget.show(values);
    });
  }

  /** Quiet: the user hasn't asked for this, so a failure shows no notice. */
  private async areAllOnline(): Promise<boolean> {
    const answer = await this.services.app.oldCabinet.legacyRequest('user/info_about_systems', { quiet: true });
    return numberIn(answer, 'count_offline') === 0;
  }

  private async readObjects(): Promise<WidgetRow[]> {
    const lists = await Promise.all([this.readList('devices'), this.readList('programs')]);
    const objects = new Map(
      lists
        .flat()
        .toReversed()
        .map((object) => [object.id, object]),
    );
    return [...objects.values()].toReversed().map(rowOf);
  }

  private async readList(kind: ListKind): Promise<readonly CloudObject[]> {
    const list = this.services.hub.lists.candidates(kind, {});
    const load = (step: () => Promise<void>) => withTimeout(step, pageTimeout, () => new TimeoutFailure(pageTimeout));
    try {
      await load(() => list.refresh());
      let loadedCount = -1;
      while (!list.failure && list.hasMore && list.items.length > loadedCount) {
        loadedCount = list.items.length;
        await load(() => list.loadMore());
      }
      if (list.failure) throw list.failure;
      return list.items;
    } finally {
      list.close();
    }
  }

  private async readFavourites(): Promise<WidgetRow[]> {
    const { app, hub } = this.services;
    const [{ OldObjectList }, { DeviceRecord }] = await Promise.all([
      import('../core/lists/old/oldObjectList'),
      import('../core/model/records/devices'),
    ]);
    const list = new OldObjectList({ oldCabinet: app.oldCabinet, objects: hub.objects }, 'favourites');
    await list.refresh();
    if (list.failure) throw list.failure;
    return list.items.map(({ name, record }) => ({
      names: name,
      states: record.stateName.trim(),
      statesNumbers: record instanceof DeviceRecord ? String(record.stateCode ?? '') : '',
      types: String(numberIn(record.json, 'cloud_type') ?? numberIn(record.json, 'type') ?? ''),
    }));
  }
}

const numberIn = (json: JsonMap, key: string) => readJsonPath([key], json, 'integer');

function rowOf(object: CloudObject): WidgetRow {
  const { code, colour, tone } = objectStatus(object);
  return {
    names: object.name,
    states: objectStatusText(object),
    statesNumbers: String(code ?? ''),
    types: String(object.type),
    stateColors: `ff${(colour ?? colours[tone]).slice(1).toLowerCase()}`,
  };
}

/** Joins each list with "|", at which the widget splits it. */
const valuesOf = (rows: readonly WidgetRow[]) =>
  Object.fromEntries(
    listNames.map((part) => [part, rows.flatMap((row) => row[part]?.replaceAll('|', '¦') ?? []).join('|')]),
  );
