import { reaction } from 'mobx';
import catalogFile from '../../assets/schema/catalog.json?url';
import type { Platform } from '../platform/platform';
import { Access } from './api/access';
import { AppUpdate } from './api/appUpdate';
import { CloudConnection } from './api/connection';
import { Foreground } from './api/foreground';
import { NewCabinetClient } from './api/newCabinet';
import { OldCabinetClient } from './api/oldCabinet';
import type { ClientReports } from './api/reports';
import { Transport } from './api/transport';
import { AdminSession } from './auth/admin';
import { AppLock } from './auth/appLock';
import { LoginFlow } from './auth/loginFlow';
import { ServerMessages } from './auth/messages';
import { Pushes } from './auth/pushes';
import type { OpenTokenStream } from './auth/qrSignIn';
import { Session } from './auth/session';
import { SignInCalls } from './auth/signInCalls';
import { CatalogStore } from './catalog/catalogStore';
import { CatalogVersions } from './catalog/catalogVersions';
import { ErrorLog } from './log/errorLog';
import { OperationLog } from './log/operationLog';
import type { Look } from './look';
import { Notices } from './notices';
import { Settings } from './settings/appSettings';
import { ChartChoices } from './settings/chartChoices';
import { LastBoard } from './settings/lastBoard';
import { ListFilters } from './settings/listFilters';
import { OldData } from './settings/oldData';
import { Prompts } from './settings/prompts';
import { PushHistory } from './settings/pushHistory';
import { SavedAccount } from './settings/savedAccount';
import { attempt } from './settings/storing';

/** A sign-out doesn't wait for these: their code may still have to load. */
const inBackground = (clear: () => Promise<unknown>) => ({ clear: async () => void attempt('not cleared: ', clear) });

/** The services that live as long as the app. */
export class App {
  readonly notices = new Notices();
  readonly operations = new OperationLog();
  readonly errors: ErrorLog;
  readonly settings: Settings;
  readonly savedAccount: SavedAccount;
  readonly lastBoard: LastBoard;
  readonly oldData: OldData;
  readonly listFilters: ListFilters;
  readonly chartChoices: ChartChoices;
  readonly prompts: Prompts;
  readonly pushHistory: PushHistory;
  readonly access = new Access();
  readonly connection: CloudConnection;
  readonly foreground: Foreground;
  readonly newCabinet: NewCabinetClient;
  readonly oldCabinet: OldCabinetClient;
  readonly lock: AppLock;
  readonly admin: AdminSession;
  readonly session: Session;
  readonly login: LoginFlow;
  readonly messages: ServerMessages;
  readonly catalogs: CatalogVersions;
  readonly pushes: Pushes;
  readonly update: AppUpdate;

  /** Opens the event stream that brings the token once another device has approved this one. */
  readonly openTokenStream: OpenTokenStream = async (server, key) => {
    const { Streams } = await import('./realtime/eventStream');
    const { http, lifecycle } = this.platform;
    const { newCabinet, access, operations } = this;
    const options = { auth: false, server, query: { key }, secret: ['key'] };
    return new Streams({ http, newCabinet, access, lifecycle, operations }).open('sse/auth/login/qr', options);
  };

  constructor(
    readonly platform: Platform,
    readonly theme: Look,
  ) {
    const { preferences, secureStore, files, http } = platform;
    const { notices, operations, access } = this;
    this.errors = new ErrorLog(files);
    this.settings = new Settings(preferences, notices);
    this.savedAccount = new SavedAccount(preferences, secureStore);
    this.lastBoard = new LastBoard(preferences);
    this.oldData = new OldData(preferences, secureStore, platform.oldDatabase);
    this.listFilters = new ListFilters(preferences, () => this.session.isOwn);
    this.chartChoices = new ChartChoices(preferences);
    this.prompts = new Prompts(this.settings, preferences);
    this.pushHistory = new PushHistory(files);
    reaction(
      () => access.epoch,
      () => operations.startSession(),
    );
    this.connection = new CloudConnection(platform, access);
    this.foreground = new Foreground(platform.lifecycle, this.connection);
    this.update = new AppUpdate(platform);
    const transport = new Transport(this.connection.http, access, operations);
    const reports: ClientReports = {
      notice: (notice, seconds) => notices.show(notice, seconds),
      tokenRefused: () => this.session.tokenRefused(),
      accountMoved: (answer) => this.login.accountMoved(answer),
    };
    this.newCabinet = new NewCabinetClient(access, transport, this.foreground, reports);
    this.oldCabinet = new OldCabinetClient(access, transport, this.foreground, reports, (message) =>
      platform.countFailure?.(message, this.session.account?.email),
    );
    this.admin = new AdminSession({ access, newCabinet: this.newCabinet, oldCabinet: this.oldCabinet, secureStore });
    this.messages = new ServerMessages(preferences);
    const { settings, savedAccount, lastBoard, foreground, newCabinet, oldCabinet, admin, messages } = this;
    this.lock = new AppLock({ settings, secureStore, biometrics: platform.biometrics, foreground });
    this.session = new Session({
      access,
      settings,
      savedAccount,
      lastBoard,
      belongings: [
        lastBoard,
        this.listFilters,
        { clear: () => this.pushes.forget() },
        // The phone stores the account's time zone, and when its user was last warned of low batteries.
        { clear: () => settings.change({ timezone: undefined, lowBatteryDate: undefined }) },
        inBackground(async () => (await platform.homeWidget())?.clear()),
        inBackground(async () => {
          const { SavedCameras } = await import('./settings/cameras');
          await new SavedCameras(preferences, secureStore).clearGuests();
        }),
      ],
      newCabinet,
      oldCabinet,
      lock: this.lock,
      notices,
      admin,
      accountRefused: (email, failure) => this.login.accountRefused(email, failure),
    });
    this.login = new LoginFlow({
      access,
      settings,
      session: this.session,
      calls: new SignInCalls(newCabinet, oldCabinet),
      messages,
      notices,
      admin,
    });
    this.pushes = new Pushes({
      platform,
      access,
      foreground,
      session: this.session,
      settings,
      newCabinet,
      oldCabinet,
      pushHistory: this.pushHistory,
    });
    this.catalogs = new CatalogVersions({
      http,
      preferences,
      store: new CatalogStore(files),
      readBuiltIn: () => platform.readAsset(catalogFile),
      readAppVersion: async () => import.meta.env.VITE_APP_VERSION,
    });
  }
}
