// Nothing yet.
import type { ReactNode } from 'react';

const MigrationChips: (props: {
  kind: 'widgets' | 'projects' | 'monitoring' | 'sharing';
  id: string;
  onEnd?(outcome: 'done' | 'failed' | 'doneErrors'): void;
}) => ReactNode = () => null;
export default MigrationChips;
