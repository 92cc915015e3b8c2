import { observable } from 'mobx';
import { typeTitle } from '../../core/catalog/binding/facts';
import type { CloudObject } from '../../core/objects/cloudObject';
import { type ObjectUser, displayName } from '../../core/sharing/people';
import { type AccessLevel, scopeOf, type Sharing } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { ChoiceList } from '../../ui/choices/ChoiceList';
import { decide } from '../../ui/decide/decide';
import { WideStep } from '../../ui/decide/DecisionPage';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { Section } from '../../ui/rows/Section';
import { accessLabel } from './accessLabel';
import { FriendRows, FriendSearch } from './FriendSearch';
import { GrantStep } from './GrantStep';
import styles from './sharing.module.css';

interface ShareOptions {
  /** If missing, the user chooses one. */
  person?: ObjectUser;
  /** The people with access, whose levels the search doesn't return. */
  users?: readonly ObjectUser[];
  /** Also offers to revoke access, for a single object. */
  mayRevoke?: boolean;
}

/**
 * Guides the user through sharing objects. Resolves to whether access was changed, even if he leaves before the answer,
 * or to `undefined` if nothing was sent.
 */
export async function shareObjects(
  navigator: AppNavigator,
  { sharing }: { sharing: Pick<Sharing, 'findFriends' | 'share'> },
  objects: readonly CloudObject[],
  { person, users = [], mayRevoke = false }: ShareOptions = {},
): Promise<boolean | undefined> {
  const [firstObject] = objects;
  if (!firstObject) return undefined;
  const subtitle =
    objects.length > 1
      ? translate('lists.selected', objects.length)
      : firstObject.name.trim() || typeTitle(firstObject);
  const levels: AccessLevel[] = mayRevoke && objects.length === 1 ? [0, 1, 2, 3] : [1, 2, 3];
  // Created once, so that the switches keep their state after a step back.
  const grantedScope = observable(scopeOf(objects.map(({ type }) => type)));
  // Revokes all parts by default, so that none stays shared by oversight.
  const revokedScope = observable({ ...grantedScope, devices: true, programs: true });
  const grants: Promise<boolean>[] = [];

  await decide(navigator, async (ask) => {
    const chosenPerson = await ask<ObjectUser>({
      id: 'access.recipient',
      title: translate('AccessSelectFriend'),
      subtitle,
      isTall: !person,
      content: ({ answer }) => <PersonStep person={person} sharing={sharing} onChoose={answer} />,
    });
    const user = users.find(({ id }) => id === chosenPerson.id) ?? chosenPerson;
    const level = await ask<AccessLevel>({
      id: `access.permission ${user.id}`,
      title: translate('AccessPermission'),
      subtitle: displayName(user),
      content: ({ answer }) => <LevelStep user={user} levels={levels} onChoose={answer} />,
    });
    const scope = level ? grantedScope : revokedScope;
    await ask<void>({
      id: `access.components ${user.id} ${level}`,
      title: translate('AccessComponents'),
      subtitle,
      content: ({ answer }) => {
        const send = async () => {
          const ids = objects.map(({ id }) => id);
          const grant = sharing.share(ids, user.id, level, scope);
          grants.push(
            grant.then(
              () => true,
              () => false,
            ),
          );
          await grant;
          answer();
        };
        return <GrantStep user={user} level={level} scope={scope} send={send} />;
      },
    });
  });
  return grants.length ? (await Promise.all(grants)).includes(true) : undefined;
}

interface PersonStepProps {
  /** The only person to choose; if missing, there is a search. */
  person: ObjectUser | undefined;
  sharing: Pick<Sharing, 'findFriends'>;
  onChoose: (person: ObjectUser) => void;
}

function PersonStep({ person, sharing, onChoose }: PersonStepProps) {
  return (
    <WideStep>
      {person ? (
        <div className={styles.alone}>
          <FriendRows friends={[person]} onChoose={onChoose} />
        </div>
      ) : (
        <FriendSearch sharing={sharing} onChoose={onChoose} />
      )}
    </WideStep>
  );
}

interface LevelStepProps {
  user: ObjectUser;
  levels: readonly AccessLevel[];
  onChoose: (level: AccessLevel) => void;
}

function LevelStep({ user, levels, onChoose }: LevelStepProps) {
  return (
    <WideStep>
      <Section look="card">
        <ChoiceList
          label={translate('AccessPermission')}
          options={levels.map((value) => ({
            value,
            label: accessLabel(value),
            description: translate(`AccessDescription${value}`),
          }))}
          value={levels.find((value) => value > 0 && value === user.permission)}
          onChoose={onChoose}
          id="access.permission"
        />
      </Section>
    </WideStep>
  );
}
