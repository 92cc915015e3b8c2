import { observer } from 'mobx-react-lite';
import { JournalEvents, type JournalViewProps, useJournal } from '../../controls/journal/JournalView';
import { translate } from '../../core/texts/translate';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useRefresh } from '../../ui/lists/useRefresh';
import { PageFrame } from '../../ui/navigation/PageFrame';

export default observer(function JournalPage(props: Omit<JournalViewProps, 'request'>) {
  const journal = useJournal(props);
  const refresh = useRefresh(journal);
  return (
    <PageFrame bar={<TitleBar title={props.title ?? translate('Journals')} />}>
      <PullToRefresh onRefresh={refresh}>
        <JournalEvents journal={journal} {...props} />
      </PullToRefresh>
    </PageFrame>
  );
});
