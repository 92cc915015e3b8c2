import { JournalView } from '../../../controls/journal/JournalView';
import type { TabProps } from '../contents';

export default function ObjectJournal({ object }: TabProps) {
  return <JournalView objectIds={[object.id]} />;
}
