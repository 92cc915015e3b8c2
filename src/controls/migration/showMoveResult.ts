import type { MigrationResult, MigrationKind } from '../../core/migration/migration';
import type { Notice, Notices } from '../../core/notices';
import { moveText } from './moveText';

const tones: Readonly<Record<MigrationResult, Notice['tone']>> = {
  done: 'success',
  failed: 'error',
  doneErrors: 'warning',
};

export const showMoveResult = (notices: Notices, kind: MigrationKind, result: MigrationResult, secondLine = '') =>
  notices.show({ title: `${moveText(kind, result)}\n${secondLine}`.trim(), tone: tones[result] });
