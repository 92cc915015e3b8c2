import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Loading } from '../../core/loading';
import { type ObjectUser, displayName } from '../../core/sharing/people';
import type { Sharing } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { SearchField } from '../../ui/fields/SearchField';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './sharing.module.css';

const searchDelay = 250;

interface FriendSearchProps {
  sharing: Pick<Sharing, 'findFriends'>;
  onChoose: (friend: ObjectUser) => void;
}

/** A search for friends, with the first matches. */
export const FriendSearch = observer(function FriendSearch({ sharing, onChoose }: FriendSearchProps) {
  const searchText = useRef('');
  const searchTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [isTyping, setTyping] = useState(false);
  const [matches] = useState(() => new Loading(() => sharing.findFriends(searchText.current)));
  const search = () => {
    setTyping(false);
    void matches.load();
  };
  const change = (newText: string) => {
    searchText.current = newText;
    setTyping(true);
    clearTimeout(searchTimer.current);
    searchTimer.current = setTimeout(search, searchDelay);
  };
  const searchNow = useEffectEvent(search);
  useEffect(() => {
    searchNow();
    return () => {
      clearTimeout(searchTimer.current);
      matches.close();
    };
  }, [matches]);

  const { state, value = [] } = matches;
  return (
    <div className={styles.people}>
      <SearchField placeholder={translate('AccessSelectUser')} onChange={change} id="access.user" />
      {isTyping || state === 'loading' || state === 'idle' ? (
        <Skeleton kind="list" rows={3} />
      ) : state === 'failed' ? (
        <EmptyState
          icon="alert"
          title={translate('AccessLoadFailed')}
          onRetry={search}
          retryLabel={translate('AccessLoadRetry')}
          retryId="access.recipient.retry"
        />
      ) : value.length ? (
        <FriendRows friends={value} onChoose={onChoose} />
      ) : (
        <EmptyState icon="qci-friends" title={translate('AccessNoFriends')} />
      )}
    </div>
  );
});

interface FriendRowsProps {
  friends: readonly ObjectUser[];
  onChoose: (friend: ObjectUser) => void;
}

export function FriendRows({ friends, onChoose }: FriendRowsProps) {
  return (
    <Section look="card">
      {friends.map((friend) => (
        <Row
          key={friend.id}
          title={displayName(friend)}
          description={friend.email !== displayName(friend) && friend.email}
          onPress={() => onChoose(friend)}
          id={`access.recipient.${friend.id}`}
        />
      ))}
    </Section>
  );
}
