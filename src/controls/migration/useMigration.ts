import type { Migration, MigrationResult, MigrationKind } from '../../core/migration/migration';
import { useApp } from '../../ui/appContext';
import { useLazyHolder } from '../useLazyHolder';

/** The move of data from the old cabinet. Its end is reported until the page closes, even if another page covers it. */
export function useMigration(
  kind: MigrationKind,
  onResult: (result: MigrationResult) => void,
): Migration | null | undefined {
  const { newCabinet, foreground, notices } = useApp();
  return useLazyHolder(async () => {
    const [{ Migration }, { showMoveResult }] = await Promise.all([
      import('../../core/migration/migration'),
      import('./showMoveResult'),
    ]);
    return new Migration(kind, newCabinet, foreground, (result) => {
      showMoveResult(notices, kind, result);
      onResult(result);
    });
  });
}
