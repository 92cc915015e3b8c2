import { TimeoutFailure } from '../core/api/errors';
import { objectStatus, objectStatusText } from '../core/catalog/binding/status';
import type { Tone } from '../core/catalog/catalog';
import type { JsonMap } from '../core/json/json';
import { readJsonPath } from '../core/json/read';
import { CandidateList, type ListKind } from '../core/lists/objectLists';
import { logLine } from '../core/log/logLine';
import type { CloudObject } from '../core/objects/cloudObject';
import { Queue } from '../core/settings/storing';
import { withTimeout } from '../core/turns';
import type { HomeWidget } from '../platform/homeWidget';
import type { Services } from '../ui/services';

/** What the widget shows of one object. */
interface WidgetItem {
  name: string;
  state: string;
  stateCode?: number;
  type?: number;
  /** "#RRGGBB". Undefined in the old cabinet. */
  colour?: string;
}

type WidgetValues = Parameters<HomeWidget['show']>[0];

const toneColours: Record<Tone, string> = {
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

  /** Updates the widget. Calls during an update wait for it. */
  async refresh(timeUp?: AbortSignal): Promise<void> {
    const { lifecycle } = this.services.app.platform;
    // Requests need the foreground, also those of an update that began before the user left the app. An app that is
    // there already isn't woken, so that it notices when it is left.
    const endWork = lifecycle.isActive ? undefined : lifecycle.keepActive?.();
    // An app that is suspended while it counts as active wouldn't notice the user's return.
    if (endWork) timeUp?.addEventListener('abort', endWork);
    this.currentUpdate ??= this.update().finally(() => (this.currentUpdate = undefined));
    await this.currentUpdate.finally(() => endWork?.());
  }

  /** Clears the widget, and ends all updates. */
  async close(): Promise<void> {
    this.isOver = true;
    await this.writeQueue.run(() => this.widget.clear());
  }

  private async update(): Promise<void> {
    const { theme, access } = this.services.app;
    try {
      await this.showValues({ refreshBegin: true, brand: theme.brand.key });
      const home = access.cabinet === 'new' ? await this.readHome() : await this.readOldHome();
      await this.showValues({ ...home, backEndError: false, refreshBegin: false });
    } catch (failure) {
      logLine(`Widget not refreshed: ${failure}`);
      await this.showValues({ backEndError: true, refreshBegin: false });
    }
  }

  private showValues(values: WidgetValues): Promise<void> {
    return this.writeQueue.run(async () => {
      if (!this.isOver) await this.widget.show(values);
    });
  }

  /** Reads all devices and programmes. */
  private async readHome(): Promise<WidgetValues> {
    const [devices, programmes] = await Promise.all([this.loadAll('devices'), this.loadAll('programs')]);
    // The list of programmes can contain their controllers, too.
    const deviceIds = new Set(devices.map(({ id }) => id));
    const objects = [...devices, ...programmes.filter(({ id }) => !deviceIds.has(id))];
    return { ...listsOf(objects.map(itemOf)), cloudOk: true };
  }

  private async loadAll(kind: ListKind): Promise<readonly CloudObject[]> {
    const list = new CandidateList(this.services.hub.lists.feeds, kind, {});
    const load = (step: () => Promise<void>) => withTimeout(step, pageTimeout, () => new TimeoutFailure(pageTimeout));
    try {
      await load(() => list.refresh());
      let loadedCount = -1;
      while (!list.failure && list.hasMore && list.items.length > loadedCount) {
        loadedCount = list.items.length;
        // Twice as many each time: a v3 server sends the earlier ones again.
        await load(() => list.loadMore(loadedCount));
      }
      if (list.failure) throw list.failure;
      return list.items;
    } finally {
      list.close();
    }
  }

  /** Reads the favourites, and whether all controllers are online. */
  private async readOldHome(): Promise<WidgetValues> {
    const { app, hub } = this.services;
    // Quiet: the user hasn't asked for this, so a failure shows no notice.
    const counts = await app.oldCabinet.legacyRequest('user/info_about_systems', { quiet: true });
    const [{ OldObjectList }, { DeviceRecord }] = await Promise.all([
      import('../core/lists/old/oldObjectList'),
      import('../core/model/old/records/devices'),
    ]);
    const list = new OldObjectList({ oldCabinet: app.oldCabinet, objects: hub.objects }, 'favourites');
    await list.refresh();
    if (list.failure) throw list.failure;
    const items = list.items.map(({ name, record }) => ({
      name,
      state: record.stateName.trim(),
      stateCode: record instanceof DeviceRecord ? record.stateCode : undefined,
      type: numberIn(record.json, 'cloud_type') ?? numberIn(record.json, 'type'),
    }));
    return { ...listsOf(items), cloudOk: numberIn(counts, 'count_offline') === 0 };
  }
}

const numberIn = (json: JsonMap, key: string) => readJsonPath([key], json, 'integer');

function itemOf(object: CloudObject): WidgetItem {
  const { name, type } = object;
  const { code, colour, tone } = objectStatus(object);
  return { name, state: objectStatusText(object), stateCode: code, type, colour: colour ?? toneColours[tone] };
}

/** The widget's lists, each joined with "|". Colours begin with the alpha channel. */
function listsOf(items: readonly WidgetItem[]): WidgetValues {
  const join = (values: readonly (string | number | undefined)[]) =>
    values.map((value) => String(value ?? '').replaceAll('|', '¦')).join('|');
  return {
    names: join(items.map(({ name }) => name)),
    states: join(items.map(({ state }) => state)),
    statesNumbers: join(items.map(({ stateCode }) => stateCode)),
    types: join(items.map(({ type }) => type)),
    stateColors: join(items.flatMap(({ colour }) => (colour ? `ff${colour.slice(1).toLowerCase()}` : []))),
  };
}
