import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { JournalEvents, useJournal } from '../../controls/journal/JournalView';
import { fetchSentNotifications } from '../../core/lists/sentNotifications';
import { Loading } from '../../core/loading';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Segments } from '../../ui/choices/Segments';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useRefresh } from '../../ui/lists/useRefresh';
import { useRefreshOnReturn } from '../../ui/lists/useRefreshOnReturn';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './journals.module.css';
import { SentNotifications } from './SentNotifications';

type JournalTab = 'journal' | 'notifications';

/** The account's events, and the notifications sent to the user's phones. */
export default observer(function JournalsPage() {
  const { newCabinet } = useApp();
  const journal = useJournal({});
  const refresh = useRefresh(journal);
  const notifications = useHolder(() => new Loading(() => fetchSentNotifications(newCabinet)));
  const [tab, setTab] = useState<JournalTab>('journal');
  const isJournal = tab === 'journal';
  const loadNotifications = async () => {
    if (notifications.state !== 'loading') await notifications.load();
  };
  useRefreshOnReturn(() => isJournal || void loadNotifications());
  const select = (next: JournalTab) => {
    setTab(next);
    if (next === 'notifications') void loadNotifications();
  };
  return (
    <PageFrame bar={<TitleBar title={translate('Journals')} />}>
      <PullToRefresh onRefresh={() => (isJournal ? refresh() : loadNotifications())}>
        <div className={styles.tabs}>
          <Segments
            label={translate('Journals')}
            options={[
              { value: 'journal', label: translate('Journal') },
              { value: 'notifications', label: translate('journals.notifications') },
            ]}
            value={tab}
            onChange={select}
            id="journal.tab"
          />
        </div>
        {isJournal ? <JournalEvents journal={journal} /> : <SentNotifications loading={notifications} />}
      </PullToRefresh>
    </PageFrame>
  );
});
