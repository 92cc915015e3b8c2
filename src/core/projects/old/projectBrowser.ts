import { makeObservable, observableRef, runInAction } from 'mobx';
import type { OldCabinetClient } from '../../api/oldCabinet';
import { readJsonPath } from '../../json/read';
import { OldProjectList } from '../../lists/old/oldLists';
import type { NamedRecord } from '../../lists/tables';
import { logLine } from '../../log/logLine';
import { Queue } from '../../settings/storing';
import { Turns } from '../../turns';
import { OldProject, type OldProjectServices } from './oldProject';

interface BrowserServices extends OldProjectServices {
  oldCabinet: Pick<OldCabinetClient, 'legacyListItems' | 'legacyRequest' | 'projects'>;
}

/** The old cabinet's projects: the list of them, and the one that is open. */
export class ProjectBrowser {
  readonly list: OldProjectList;
  openProject: OldProject | undefined = undefined;
  private readonly turns = new Turns();
  private readonly saves = new Queue();

  constructor(private readonly services: BrowserServices) {
    this.list = new OldProjectList(services.oldCabinet);
    makeObservable(this, { openProject: observableRef });
  }

  /** Opens a project; without one, returns to the list. */
  show(project?: Pick<NamedRecord, 'id' | 'name'>): void {
    this.turns.stop();
    runInAction(() => (this.openProject = project && new OldProject(this.services, project, this.saves)));
  }

  /** Opens the main project, if there is one and the user hasn't chosen anything meanwhile. */
  async restore(): Promise<void> {
    const turn = this.turns.next();
    try {
      const json = await this.services.oldCabinet.projects.getMain();
      const id = readJsonPath(['id'], json, 'integer');
      if (id !== undefined && !turn.isOver) this.show({ id, name: readJsonPath(['name'], json, 'text') ?? '' });
    } catch (failure) {
      logLine(`Main project not found: ${failure}`);
    }
  }

  /** Lists a project that the user has just created. */
  add(project: NamedRecord): void {
    this.drop(project.id);
    runInAction(() => (this.list.items = [...this.list.items, project]));
  }

  /** Drops a project from the list at once. Rejects if the cloud refuses; then it comes back. */
  async delete(id: number): Promise<void> {
    const project = this.list.items.find((known) => known.id === id);
    this.drop(id);
    try {
      await this.services.oldCabinet.projects.delete(id, true);
      // An earlier load of the list may have brought it back.
      this.drop(id);
    } catch (failure) {
      if (project) this.add(project);
      throw failure;
    } finally {
      void this.list.refresh();
    }
    if (this.openProject?.id === id) this.show();
  }

  private drop(id: number) {
    runInAction(() => (this.list.items = this.list.items.filter((known) => known.id !== id)));
  }

  close(): void {
    this.turns.stop();
    this.list.close();
  }
}
