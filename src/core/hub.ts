import { observable } from 'mobx';
import type { Http } from '../platform/http';
import { Billing } from './api/billing';
import { Removal } from './api/removal';
import type { App } from './app';
import { Dashboard } from './board/dashboard';
import { typeRules } from './catalog/binding/typeRules';
import { currentCatalog, catalogIfLoaded } from './catalog/catalog';
import { Charts } from './charts/charts';
import { DashboardBoard } from './lists/dashboardBoard';
import { Lists } from './lists/lists';
import { CloudMigration } from './migration/cloudMigration';
import { isRemovable } from './model/removable';
import { ObjectStore } from './objects/objectStore';
import type { PictureUploads } from './projects/pictureUploads';
import { AccountFeed } from './realtime/accountFeed';
import { Streams } from './realtime/eventStream';
import { LiveSessions } from './realtime/liveSession';
import { UserSettings } from './settings/userSettings';
import { Sharing } from './sharing/sharing';

/** The services of one sign-in. */
export class Hub {
  readonly streams: Streams;
  readonly live: LiveSessions;
  readonly objects: ObjectStore;
  readonly removal: Removal;
  readonly lists: Lists;
  readonly userSettings: UserSettings;
  readonly accountFeed: AccountFeed;
  readonly dashboard: Dashboard;
  readonly billing: Billing;
  readonly charts: Charts;
  readonly sharing: Sharing;
  readonly cloudMigration: CloudMigration;
  /** The controllers, by id, whose settings are being restored from a file. The cloud doesn't report the upload. */
  readonly fileRestores = observable.map<number, 'uploading' | 'restoring'>();
  readonly pictureUploads: PictureUploads = new Map();
  /** The sensor types last sent for a controller's inputs, by its system id: the cloud has them only seconds later. */
  readonly sentInputs = new Map<number, { types: readonly number[]; sentAt: number }>();
  /** Whether the old cabinet's home has loaded its tiles, or failed to. */
  readonly hasFavourites = observable.box(false);
  private stopBackgroundWork: (() => void) | undefined;

  constructor(private readonly app: App) {
    const { newCabinet, oldCabinet, access, operations, settings, notices, session, connection, foreground } = app;
    const { chartChoices, platform } = app;
    const { lifecycle } = platform;
    const { accountChecked } = session;
    const http: Http = accountChecked
      ? (request) => accountChecked.then(() => connection.send(request))
      : connection.send;
    this.streams = new Streams({ http, connection, newCabinet, access, lifecycle, operations });
    this.live = new LiveSessions({ streams: this.streams, newCabinet }, access);
    const { streams, live } = this;
    const rules = typeRules;
    this.objects = new ObjectStore({
      access,
      newCabinet,
      oldCabinet,
      streams,
      live,
      operations,
      notices,
      rules,
      foreground,
    });
    this.charts = new Charts({ newCabinet, streams, chartChoices });
    this.billing = new Billing(oldCabinet);
    this.removal = new Removal(access, newCabinet, oldCabinet, {
      isRemovable: (object) => isRemovable(object, catalogIfLoaded()?.types.get(Number(object.json.type))),
      isProgramme: async (object) => (await import('./model/old/kinds')).isKind(object, 'programme'),
    });
    this.lists = new Lists(streams, { live, newCabinet, rules, foreground });
    this.userSettings = new UserSettings(
      {
        read: async () => {
          await accountChecked;
          const told = session.takeAccountSettings();
          if (!told) await foreground.whenActive();
          return told ?? newCabinet.accountRequest('users/settings', { method: 'GET', quiet: true });
        },
        change: (patch) => newCabinet.v3Call('users/settings', 'PATCH', patch),
      },
      () => access.epoch,
      settings,
    );
    const hiddenObjects = () => this.userSettings.hiddenObjects(currentCatalog().attention?.hiddenPath ?? '');
    const sessionEnded = () => void session.signOut('endedByServer');
    this.accountFeed = new AccountFeed({
      access,
      newCabinet,
      streams,
      live,
      hiddenObjects,
      lastAttention: () => Number(app.lastBoard.outline?.attention ?? 0),
      sessionEnded,
      isGuest: () => session.isDemo,
    });
    this.sharing = new Sharing(newCabinet, this.accountFeed);
    this.cloudMigration = new CloudMigration({ access, newCabinet, foreground });
    this.dashboard = new Dashboard(new DashboardBoard(this.lists.feeds, this.objects), newCabinet, this.userSettings);
  }

  /** Requests the data that every home starts with. */
  open(): void {
    const { access, newCabinet, lastBoard } = this.app;
    void this.userSettings.load();
    if (newCabinet.version === 'v4') this.live.session().onEvent((event) => this.userSettings.applyEvent(event));
    // The home opens with the board, so it is requested while the page is drawn, unless a saved outline can be shown.
    if (lastBoard.outline) this.dashboard.recall(lastBoard.outline);
    else if (access.cabinet === 'new') void this.dashboard.board.refresh();
  }

  /** Runs work that waits for a settled home, once. The function that it returns runs at the sign-out. */
  begin(run: () => () => void): void {
    this.stopBackgroundWork ??= run();
  }

  close(): void {
    this.stopBackgroundWork?.();
    this.dashboard.board.close();
    this.accountFeed.close();
    this.objects.close();
    this.streams.stopAll();
  }
}
