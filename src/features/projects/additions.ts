import { logLine } from '../../core/log/logLine';
import type { Place, ProjectBoard } from '../../core/projects/projectBoard';
import { catalogText } from '../../core/texts/catalogTexts';
import { Turns } from '../../core/turns';

export type Addition = { name: string } & ({ object_id: number } | { project_id: number });

const keyOf = (addition: Addition) =>
  'object_id' in addition ? `object:${addition.object_id}` : `project:${addition.project_id}`;

/** The elements that the user adds in one visit of the picker. After a failure only the missing ones are sent again. */
export class Additions {
  private readonly placedAdditions = new Map<string, Addition & Place>();
  private readonly sentKeys = new Set<string>();
  private readonly turns = new Turns();
  private turn = this.turns.next();

  constructor(
    private readonly board: Pick<ProjectBoard, 'add' | 'tiles'>,
    private readonly placeOf: (index: number, count: number) => Place,
  ) {}

  /** Starts a new choice. Unsent elements of the last one are dropped. */
  begin(): void {
    this.turn = this.turns.next();
  }

  /** Drops unsent elements. */
  close(): void {
    this.turns.stop();
  }

  async add(additions: readonly Addition[]): Promise<void> {
    const { turn } = this;
    for (const [index, addition] of additions.entries()) {
      const key = keyOf(addition);
      const earlier = this.placedAdditions.get(key);
      const placed = earlier ?? { ...addition, ...this.placeOf(index, additions.length) };
      this.placedAdditions.set(key, placed);
      if (turn.isOver) return;
      // The element is already there if only the answer to an earlier attempt got lost.
      if (this.sentKeys.has(key) || (earlier && this.isOnBoard(earlier))) continue;
      try {
        await this.board.add(placed);
      } catch (failure) {
        logLine(`Projects: не добавлено ${key}: ${failure}`);
        throw new Error(catalogText('controllers.project.addElementFail'), { cause: failure });
      }
      this.sentKeys.add(key);
    }
  }

  private isOnBoard(addition: Addition & Place): boolean {
    return this.board.tiles.some(
      ({ objectId, projectId, x, y }) =>
        x === addition.x &&
        y === addition.y &&
        ('object_id' in addition ? objectId === addition.object_id : projectId === addition.project_id),
    );
  }
}
