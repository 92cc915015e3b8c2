import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { eventTime } from '../../controls/journal/eventTime';
import { showRefusal } from '../../core/api/showRefusal';
import type { JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { type InvitationList, inviterOf } from '../../core/lists/old/oldNotifications';
import { objectIcon } from '../../core/model/old/kinds';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Icon } from '../../ui/icons/Icon';
import { Row } from '../../ui/rows/Row';
import { ListBody } from './ListBody';
import type { NotificationLists } from './notificationLists';
import styles from './notifications.module.css';

const textIn = (map: JsonMap, ...keys: string[]) => readJsonPath(keys, map, 'text') ?? '';

function timeIn(map: JsonMap, key: string): string {
  const seconds = readJsonPath([key], map, 'integer');
  return seconds ? eventTime(new Date(seconds * 1000)) : '';
}

interface TabProps {
  lists: NotificationLists;
}

const emptyText = ({ search }: NotificationLists, text: string) => translate(search ? 'Nothing found' : text);

/** The user's notifications, newest first. */
export const SentTab = observer(function SentTab({ lists }: TabProps) {
  const rows = lists.sent.map(({ notification, object }, at) => (
    <NewsEntry
      key={at}
      icon={objectIcon(object) ?? 'qci-cube'}
      title={textIn(notification, 'text')}
      time={timeIn(notification, 'created_at')}
      text={object.systemName}
    />
  ));
  return <ListBody list={lists.history} rows={rows} emptyText={emptyText(lists, 'Нет данных за указанный период')} />;
});

const invitationType = 3;
/** The types of news that can be shown: two with a text of their own, and invitations. */
const shownTypes = [1, 2, invitationType];
const newsTypeOf = (item: JsonMap) => readJsonPath(['type_news'], item, 'integer') ?? 0;

export const NewsTab = observer(function NewsTab({ lists }: TabProps) {
  const { news, invitations } = lists;
  const shownNews = news.items.filter(
    (item) =>
      shownTypes.includes(newsTypeOf(item)) &&
      lists.finds(textIn(item, 'theme'), textIn(item, 'description'), textIn(item, 'data')),
  );
  const rows = shownNews.map((item, at) => {
    const isInvitation = newsTypeOf(item) === invitationType;
    const email = textIn(item, 'data');
    const inviter = isInvitation ? invitations.inviterBy(email) : undefined;
    return (
      <NewsEntry
        key={at}
        title={textIn(item, 'theme')}
        time={timeIn(item, 'news_time')}
        text={isInvitation ? invitedBy(email) : textIn(item, 'description')}
      >
        {inviter !== undefined && <InvitationButtons invitations={invitations} inviter={inviter} />}
      </NewsEntry>
    );
  });
  return <ListBody list={news} rows={rows} emptyText={emptyText(lists, 'notifications.noNews')} />;
});

/** Invitations from other users. */
export const InvitationsTab = observer(function InvitationsTab({ lists }: TabProps) {
  const { invitations } = lists;
  const found = invitations.items.filter((item) => lists.finds(textIn(item, 'theme'), inviterOf(item).email));
  const rows = found.map((item, at) => {
    const { id, email } = inviterOf(item);
    const text = [invitedBy(email), textIn(item, 'data', 'message')].filter(Boolean).join('\n');
    return (
      <NewsEntry
        key={at}
        icon="assets/icons/user.svg"
        title={textIn(item, 'theme')}
        time={timeIn(item, 'created_at')}
        text={text}
      >
        {id !== undefined && <InvitationButtons invitations={invitations} inviter={id} />}
      </NewsEntry>
    );
  });
  return <ListBody list={invitations} rows={rows} emptyText={emptyText(lists, 'notifications.noInvitations')} />;
});

const invitedBy = (email: string) => `${email} ${translate('invited you to become his friend')}`;

interface NewsEntryProps {
  icon?: string;
  title: string;
  time: string;
  text: string | undefined;
  children?: ReactNode;
}

function NewsEntry({ icon, title, time, text, children }: NewsEntryProps) {
  return (
    <Row
      leading={icon && <Icon name={icon} size={40} />}
      title={<span className={styles.text}>{title}</span>}
      below={
        <>
          <span className={styles.time}>{time}</span>
          <p className={styles.text}>{text}</p>
          {children}
        </>
      }
    />
  );
}

const InvitationButtons = observer(function InvitationButtons(props: { invitations: InvitationList; inviter: number }) {
  const { invitations, inviter } = props;
  const { notices } = useApp();
  const answerInvitation = async (isAccepted: boolean) => {
    try {
      const isDone = await invitations.answer(inviter, isAccepted);
      if (isDone) notices.show({ title: translate(isAccepted ? 'Accepted' : 'Declined'), tone: 'success' });
    } catch (failure) {
      showRefusal(notices, failure);
    }
  };
  const answerButton = (label: string, isAccepted: boolean, id: string) => (
    <Button
      kind="text"
      label={translate(label)}
      isDisabled={invitations.answering !== undefined}
      onPress={() => void answerInvitation(isAccepted)}
      id={`invitation.${inviter}.${id}`}
    />
  );
  return (
    <div className={styles.answers}>
      {answerButton('Accept', true, 'accept')}
      {answerButton('Decline', false, 'decline')}
    </div>
  );
});
