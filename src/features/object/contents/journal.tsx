import { JournalView } from '../../../controls/journal/JournalView';
import type { TabProps } from '../contents';

/** What has happened to the object. */
export default function ObjectJournal({ object }: TabProps) {
  return <JournalView objectIds={[object.id]} />;
}
