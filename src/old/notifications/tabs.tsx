import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { eventTime } from '../../controls/journal/eventTime';
import { showRefusal } from '../../core/api/showRefusal';
import type { JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { type InvitationList, inviterOf } from '../../core/lists/old/oldNotifications';
import { objectIcon } from '../../core/model/kinds';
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

/** The user's notifications, newest first. */
export const SentTab = observer(function SentTab({ lists }: TabProps) {
  const rows = lists.sent.map(({ notification, about }, at) => (
    <Row
      key={at}
      leading={<Icon name={objectIcon(about) ?? 'qci-cube'} />}
      title={<span className={styles.text}>{textIn(notification, 'text')}</span>}
      description={[timeIn(notification, 'created_at'), about.systemName].filter(Boolean).join('  ·  ')}
    />
  ));
  return <ListBody list={lists.history} rows={rows} emptyText={translate('Нет данных за указанный период')} />;
});

const invitation = 3;

export const NewsTab = observer(function NewsTab({ lists }: TabProps) {
  const { news, invitations } = lists;
  const rows = news.items.flatMap((item, at) => {
    const kind = readJsonPath(['type_news'], item, 'integer') ?? 0;
    if (kind < 1 || kind > invitation) return [];
    const email = textIn(item, 'data');
    const inviter = kind === invitation ? invitations.inviterBy(email) : undefined;
    return (
      <Story
        key={at}
        title={textIn(item, 'theme')}
        time={timeIn(item, 'news_time')}
        text={kind === invitation ? invitedBy(email) : textIn(item, 'description')}
      >
        {inviter !== undefined && <Answers invitations={invitations} inviter={inviter} />}
      </Story>
    );
  });
  return <ListBody list={news} rows={rows} emptyText={translate('notifications.noNews')} />;
});

/** Invitations from other users. */
export const InvitationsTab = observer(function InvitationsTab({ lists: { invitations } }: TabProps) {
  const rows = invitations.items.map((item, at) => {
    const { id, email } = inviterOf(item);
    const text = [invitedBy(email), textIn(item, 'data', 'message')].filter(Boolean).join('\n');
    return (
      <Story key={at} icon="qci-friends" title={textIn(item, 'theme')} time={timeIn(item, 'created_at')} text={text}>
        {id !== undefined && <Answers invitations={invitations} inviter={id} />}
      </Story>
    );
  });
  return <ListBody list={invitations} rows={rows} emptyText={translate('notifications.noInvitations')} />;
});

const invitedBy = (email: string) => `${email} ${translate('invited you to become his friend')}`;

interface StoryProps {
  icon?: string;
  title: string;
  time: string;
  text: string;
  children?: ReactNode;
}

function Story({ icon, title, time, text, children }: StoryProps) {
  return (
    <Row
      leading={icon}
      title={title}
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

const Answers = observer(function Answers(props: { invitations: InvitationList; inviter: number }) {
  const { invitations, inviter } = props;
  const { notices } = useApp();
  const answer = async (isAccepted: boolean) => {
    try {
      const isDone = await invitations.answer(inviter, isAccepted);
      if (isDone) notices.show({ title: translate(isAccepted ? 'Accepted' : 'Declined'), tone: 'success' });
    } catch (failure) {
      showRefusal(notices, failure);
    }
  };
  const button = (label: string, isAccepted: boolean, id: string) => (
    <Button
      kind="pill"
      label={translate(label)}
      isDisabled={invitations.answering !== undefined}
      onPress={() => void answer(isAccepted)}
      id={`invitation.${inviter}.${id}`}
    />
  );
  return (
    <div className={styles.answers}>
      {button('Accept', true, 'accept')}
      {button('Decline', false, 'decline')}
    </div>
  );
});
