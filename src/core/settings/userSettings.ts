import { reaction } from 'mobx';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { putMember } from '../json/order';
import { applyPatch } from '../json/patches';
import { readJsonPath } from '../json/read';
import { setJsonAtPath } from '../json/write';
import { onceActive, reloadAndRethrow } from '../loading';
import { typeKey } from '../model/typeCode';
import { type Turn, Turns } from '../turns';
import type { Settings } from './appSettings';
import { type Edit, SettingsDocument } from './settingsDocument';
import { parseStored } from './storing';

export interface SettingsRequests {
  read(): Promise<JsonMap>;
  /** Merges the patch into the settings in the cloud. */
  change(patch: JsonMap): Promise<unknown>;
}

const frontendPath = 'appearance.frontend';
const stampPath = `${frontendPath}._t`;
const firstTabsPath = `${frontendPath}.pages.firstTabs`;
const boardsPath = `${frontendPath}.mobile.graphs.boards`;

const isInFrontend = (path: string) => path.startsWith(`${frontendPath}.`);
/** Saving one of these replaces the whole frontend in the cloud, so all of it is sent. */
const replacesFrontend = (path: string) => path === firstTabsPath || path === boardsPath;

const schemeViews = ['canvas', 'flow', 'tiles', 'icons'] as const;

/** The settings that the cloud keeps for the account: one document for each sign-in. */
export class UserSettings extends SettingsDocument {
  private readonly session: Turn;
  private lastStamp = 0;
  /** Resolves once a save that replaces the whole frontend has ended. */
  private frontendSave: Promise<void> | undefined;

  constructor(
    private readonly requests: SettingsRequests,
    epoch: () => number,
    deviceSettings: Settings,
  ) {
    super();
    this.session = new Turns(epoch).next();
    reaction(
      () => this.get('appearance.timezone'),
      (hours) => {
        if (typeof hours !== 'number' || !Number.isInteger(hours) || hours < -12 || hours > 14) return;
        if (hours !== deviceSettings.current.timezone) void deviceSettings.change({ timezone: hours });
      },
    );
  }

  /** Applies an event of the cloud: first all settings, then the changes from any device. */
  applyEvent({ type, body }: { type: string; body: JsonMap }): void {
    const settings = type === 'add' ? Object.entries(readJsonPath(['settings'], body, 'map') ?? {}) : [];
    const updates = (readJsonPath(['updates'], body, 'list') ?? []).filter(isOfSettings);
    if (this.session.isOver || settings.length + updates.length === 0) return;
    this.revise((values) => {
      for (const [key, value] of settings) putMember(values, key, value);
      for (const update of updates) applyPatch(values, update);
    });
  }

  override async edit(path: string, edit: Edit): Promise<void> {
    const save = async () => {
      this.checkSession();
      await super.edit(path, edit);
    };
    // A list is loaded before it is sent, and the user can put the app away in between.
    await onceActive(save).catch(reloadAndRethrow(() => this.reload()));
  }

  get email(): string {
    return this.text('user.email') ?? '';
  }

  get schemeView(): { view: (typeof schemeViews)[number]; isFromTop: boolean } {
    const stored = this.get(frontendPath);
    // An older form has the frontend as one text.
    const oldFrontend = typeof stored === 'string' ? parseStored(stored) : undefined;
    const read = (key: string) =>
      oldFrontend
        ? readJsonPath(['appearance', key], oldFrontend, 'text')
        : this.text(`${frontendPath}.appearance.${key}`);
    const name = read('schemeView');
    return {
      view: schemeViews.find((view) => view === name) ?? 'canvas',
      isFromTop: read('schemeDirection') !== 'bottom',
    };
  }

  get programPictures(): 'outline' | 'color' {
    return this.text(`${frontendPath}.appearance.programPictures`) === 'outline' ? 'outline' : 'color';
  }

  get setpointStep(): number {
    const step = this.text(`${frontendPath}.dashboard.setpointStep`);
    return step === '0.5' || step === '1' ? Number(step) : 0.1;
  }

  /** The tab that objects of this type open with; undefined for the page's own choice. */
  firstTab(type: number): string | undefined {
    return this.text(`${firstTabsPath}.${typeKey(type)}`);
  }

  get isFirstTabBusy(): boolean {
    return this.isBusy(firstTabsPath);
  }

  /** Undefined restores the page's own choice. */
  async chooseFirstTab(type: number, tab: string | undefined): Promise<void> {
    const choose = (old: Json | undefined) => {
      const stored = Object.entries(readJsonPath([], old, 'map') ?? {});
      const others = stored.filter(([key, value]) => typeof value === 'string' && key !== typeKey(type));
      return Object.fromEntries(tab === undefined ? others : [...others, [typeKey(type), tab]]);
    };
    await this.edit(firstTabsPath, choose);
  }

  /** The objects hidden from the attention list. The catalog names the setting's path. */
  hiddenObjects(listPath: string): number[] {
    return idsIn(this.get(`${frontendPath}.${listPath}`));
  }

  async hideObject(listPath: string, id: number, isHidden: boolean): Promise<void> {
    if (id <= 0 || this.hiddenObjects(listPath).includes(id) === isHidden) return;
    const hide = (old: Json | undefined) => {
      const others = idsIn(old).filter((other) => other !== id);
      return isHidden ? [...others, id] : others;
    };
    await this.edit(`${frontendPath}.${listPath}`, hide);
  }

  protected override async fetch(): Promise<JsonMap> {
    this.checkSession();
    const values = await this.requests.read();
    this.checkSession();
    return values;
  }

  protected override async save(path: string, value: Json): Promise<void> {
    if (!isInFrontend(path)) return this.sendValue(path, value);
    // A save of the whole frontend would undo changes that reach the cloud before it.
    while (this.frontendSave) await this.frontendSave;
    // Timed out meanwhile
    if (!this.isBusy(path)) return;
    const request = this.sendValue(path, value);
    if (replacesFrontend(path)) {
      const end = () => (this.frontendSave = undefined);
      this.frontendSave = request.then(end, end);
    }
    await request;
  }

  private async sendValue(path: string, value: Json): Promise<void> {
    const isWhole = replacesFrontend(path);
    const isList = Array.isArray(value);
    if (isWhole || isList) {
      // Loads the changes of other devices, to keep them.
      await this.load();
      if (this.error) throw this.error;
      this.checkSession();
    }
    const patch: JsonMap = {};
    if (isWhole) setJsonAtPath(patch, frontendPath.split('.'), { ...readJsonPath([], this.get(frontendPath), 'map') });
    else setJsonAtPath(patch, path.split('.'), isList ? this.get(path)! : value);
    if (isInFrontend(path)) setJsonAtPath(patch, stampPath.split('.'), this.nextStamp());
    await this.requests.change(patch);
  }

  private text(path: string): string | undefined {
    return readJsonPath([], this.get(path), 'text');
  }

  private checkSession(): void {
    if (this.session.isOver) throw new Error('Settings session changed');
  }

  /** Milliseconds since 1970, but always greater than any earlier stamp. */
  private nextStamp(): number {
    const stored = readJsonPath([], this.get(stampPath), 'number') ?? 0;
    this.lastStamp = Math.max(Date.now(), Math.trunc(stored) + 1, this.lastStamp + 1);
    return this.lastStamp;
  }
}

function idsIn(stored: Json | undefined): number[] {
  const ids = Array.isArray(stored) ? stored.filter((id) => Number.isInteger(id) && Number(id) > 0) : [];
  return [...new Set(ids as number[])];
}

function isOfSettings(update: Json): update is JsonMap {
  return isJsonMap(update) && readJsonPath(['instance', 'root'], update, 'text') !== 'objects';
}
