import { accessText, type TrustedUser } from '../../core/model/old/trustedUser';
import { translate } from '../../core/texts/translate';
import { CheckRow } from '../../ui/rows/CheckRow';
import { Row } from '../../ui/rows/Row';
import styles from './trustedUsers.module.css';

interface UserRowProps {
  user: TrustedUser;
  /** Undefined for a row that can't be ticked. */
  isChosen?: boolean;
  onPress: () => void;
}

/** The row of a trusted user. */
export function UserRow({ user, isChosen, onPress }: UserRowProps) {
  const { id, email, fullName, alias, security } = user;
  const access = accessText(security);
  const content = {
    title: email,
    description: (
      <>
        <span className={styles.fact}>
          {translate('Имя: ')}
          <span>{fullName}</span>
        </span>
        <span className={styles.fact}>
          {translate('Псевдоним: ')}
          <span>{alias}</span>
        </span>
        {access && (
          <span className={styles.fact}>
            {translate('Права доступа: ')}
            <b>{access}</b>
          </span>
        )}
      </>
    ),
    id: `trustedUsers.${id}`,
  };
  return isChosen === undefined ? (
    <Row {...content} onPress={onPress} />
  ) : (
    <div className={styles.choice} data-selected={isChosen || undefined}>
      <CheckRow {...content} isChecked={isChosen} onChange={onPress} />
    </div>
  );
}
