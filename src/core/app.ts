import { reaction } from 'mobx';
import catalogFile from '../../assets/schema/catalog.json?url';
import type { Platform } from '../platform/platform';
import type { Theme } from '../ui/theme/theme';
import { Access } from './api/access';
import { Foreground } from './api/foreground';
import { NewCabinetClient } from './api/newCabinet';
import { OldCabinetClient } from './api/oldCabinet';
import type { ClientReports } from './api/reports';
import { Transport } from './api/transport';
import { AdminSession } from './auth/admin';
import { AppLock } from './auth/appLock';
import { LoginFlow } from './auth/loginFlow';
import { Session } from './auth/session';
import { SignInCalls } from './auth/signInCalls';
import { CatalogStore } from './catalog/catalogStore';
import { CatalogVersions } from './catalog/catalogVersions';
import { ErrorLog } from './log/errorLog';
import { OperationLog } from './log/operationLog';
import { Notices } from './notices';
import { Settings } from './settings/appSettings';
import { SavedCameras } from './settings/cameras';
import { ChartChoices } from './settings/chartChoices';
import { ListFilters } from './settings/listFilters';
import { OldData } from './settings/oldData';
import { Prompts } from './settings/prompts';
import { PushHistory } from './settings/pushHistory';
import { SavedAccount } from './settings/savedAccount';

/** The services that live as long as the app. */
export class App {
  readonly notices = new Notices();
  readonly operations = new OperationLog();
  readonly errors: ErrorLog;
  readonly settings: Settings;
  readonly savedAccount: SavedAccount;
  readonly oldData: OldData;
  readonly listFilters: ListFilters;
  readonly chartChoices: ChartChoices;
  readonly cameras: SavedCameras;
  readonly prompts: Prompts;
  readonly pushHistory: PushHistory;
  readonly access = new Access();
  readonly foreground: Foreground;
  readonly newCabinet: NewCabinetClient;
  readonly oldCabinet: OldCabinetClient;
  readonly lock: AppLock;
  readonly admin = new AdminSession();
  readonly session: Session;
  readonly login: LoginFlow;
  readonly catalogs: CatalogVersions;

  constructor(
    readonly platform: Platform,
    readonly theme: Theme,
  ) {
    const { preferences, secureStore, files, http } = platform;
    const { notices, operations, access, admin } = this;
    this.errors = new ErrorLog(files);
    this.settings = new Settings(preferences, notices);
    this.savedAccount = new SavedAccount(preferences, secureStore);
    this.oldData = new OldData(preferences, secureStore, platform.oldDatabase);
    this.listFilters = new ListFilters(preferences);
    this.chartChoices = new ChartChoices(preferences);
    this.cameras = new SavedCameras(preferences, secureStore);
    this.prompts = new Prompts(this.settings, preferences);
    this.pushHistory = new PushHistory(files);
    reaction(
      () => access.epoch,
      () => operations.startSession(),
    );
    this.foreground = new Foreground(platform.lifecycle);
    const transport = new Transport(http, access, operations);
    const reports: ClientReports = {
      notice: (notice, seconds) => notices.show(notice, seconds),
      tokenRefused: () => this.session.tokenRefused(),
      accountMoved: () => {},
    };
    this.newCabinet = new NewCabinetClient(access, transport, this.foreground, reports);
    this.oldCabinet = new OldCabinetClient(access, transport, this.foreground, reports);
    this.lock = new AppLock(this.settings, secureStore);
    const { settings, savedAccount, newCabinet, oldCabinet, lock } = this;
    this.session = new Session({ access, settings, savedAccount, newCabinet, oldCabinet, lock, notices, admin });
    this.login = new LoginFlow(this.session, settings, new SignInCalls(newCabinet, oldCabinet));
    this.catalogs = new CatalogVersions({
      http,
      preferences,
      store: new CatalogStore(files),
      readBuiltIn: () => platform.readAsset(catalogFile),
      readAppVersion: async () => import.meta.env.VITE_APP_VERSION,
    });
  }
}
