import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Loading } from '../../core/loading';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './biometricOffer.module.css';
import { KeyIcon } from './KeyIcon';

/** Offers to unlock the app with the phone's biometrics. Closes with true if the user agrees. */
export default observer(function BiometricOfferPage({ close }: { close: (isWanted?: true) => void }) {
  const { lock } = useApp();
  const loading = useHolder(() => new Loading(() => lock.biometricKinds()));
  useEffect(() => void loading.load(), [loading]);
  const content = () => {
    const { value: kinds, state } = loading;
    if (!kinds) return state === 'loaded' && <p>Biometric mothods not found</p>;
    if (!kinds.length)
      return (
        <>
          <p className={styles.text}>Нет доступных способов аутентификации</p>
          <Button label={translate('Close')} onPress={() => close()} />
        </>
      );
    const hasFace = kinds.includes('face');
    return (
      <>
        <div className={styles.picture}>
          <KeyIcon name={hasFace ? 'face' : 'finger'} size={96} />
        </div>
        <p className={styles.text}>Подключите вход по биометрии, чтобы не вводить код доступа каждый раз</p>
        <Button
          label={translate('Use ') + (hasFace ? 'Face ID' : '')}
          id="biometrics.use"
          onPress={() => close(true)}
        />
      </>
    );
  };
  return (
    <PageFrame>
      <div className={styles.page}>
        <div className={styles.top}>
          <Button kind="round" icon="close" label={translate('Close')} id="biometrics.close" onPress={() => close()} />
        </div>
        {content()}
      </div>
    </PageFrame>
  );
});
