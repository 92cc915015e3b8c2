import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import { Button } from '../../ui/basics/Button';
import styles from './Rules.module.css';

/** The rules that a user accepts with the registration. */
export const Rules = observer(function Rules({ close }: { close: () => void }) {
  const { host } = new URL(buildSettings.newCabinet.production);
  return (
    <article className={styles.rules}>
      <h2>{translate('Rules')}</h2>
      {translate('registration.rules', host)
        .split('\n')
        .map((rule) => (
          <p key={rule} lang="ru">
            {rule}
          </p>
        ))}
      <Button kind="plain" label={translate('Close')} id="login.dialog.close" onPress={close} />
    </article>
  );
});
