import type { MigrationEnd, MigrationKind } from '../../core/migration/migration';
import type { Notice, Notices } from '../../core/notices';
import { moveText } from './moveText';

const tones: Readonly<Record<MigrationEnd, Notice['tone']>> = {
  done: 'success',
  failed: 'error',
  doneErrors: 'warning',
};

export const tellMove = (notices: Notices, kind: MigrationKind, end: MigrationEnd, secondLine = '') =>
  notices.show({ title: `${moveText(kind, end)}\n${secondLine}`.trim(), tone: tones[end] });
