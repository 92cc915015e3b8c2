// Nothing yet.
import type { OldProjectList } from './oldLists';
import type { OldProject } from './oldProject';
import type { NamedRecord } from './tables';

/** The old cabinet's projects: the list of them, and the one that is open. */
export interface ProjectBrowser {
  readonly list: OldProjectList;
  readonly open: OldProject | undefined;
  /** Without a project, back to the list. */
  show(project?: Pick<NamedRecord, 'id' | 'name'>): void;
  /** Opens the main project, if there is one. */
  restore(): Promise<void>;
  /** Fails when the cloud refuses. */
  delete(id: number): Promise<void>;
  close(): void;
}
