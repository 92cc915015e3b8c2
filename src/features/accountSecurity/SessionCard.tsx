import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import type { AccountSession } from '../../core/auth/sessionList';
import { catalogText } from '../../core/texts/catalogTexts';
import { Icon } from '../../ui/icons/Icon';
import styles from './sessions.module.css';

const icons = { phone: 'cellphone', tablet: 'tablet', computer: 'computer' } as const;

interface SessionCardProps {
  session: AccountSession;
  isLocked: boolean;
  onEnd: () => void;
}

export const SessionCard = observer(function SessionCard({ session, isLocked, onEnd }: SessionCardProps) {
  const { id, name, system, device, technician, isCurrent } = session;
  return (
    <div className={styles.card} data-testid={`sessions.row.${id}`}>
      <Icon name={icons[device]} size={22} />
      <div className={styles.words}>
        <h2>{name || catalogText('app.sessionUnknown')}</h2>
        {(system || isCurrent) && (
          <p className={styles.facts}>
            {system && <span>{system}</span>}
            {isCurrent && (
              <span className={styles.current} data-testid={`sessions.current.${id}`}>
                {catalogText('app.sessionCurrent')}
              </span>
            )}
          </p>
        )}
        {technician !== undefined && (
          <p className={styles.facts}>
            {technician
              ? catalogText('app.sessionInstaller', { name: technician })
              : catalogText('app.sessionInstallerUnknown')}
          </p>
        )}
      </div>
      <Button
        className={styles.end!}
        aria-label={catalogText('app.sessionEnd')}
        isDisabled={isLocked}
        onPress={onEnd}
        data-testid={`sessions.end.${id}`}
      >
        <Icon name="qelvo-icon-circle-xmark" size={30} />
      </Button>
    </div>
  );
});
