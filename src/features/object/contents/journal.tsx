/*
 * Shows the journal of this one object, under the tab's title.
 */
import { JournalView } from '../../../controls/journal/JournalView';
import type { TabProps } from '../contents';

export default function ObjectJournal({ object, tab }: TabProps) {
  return <JournalView title={tab.title} objectIds={[object.id]} />;
}
