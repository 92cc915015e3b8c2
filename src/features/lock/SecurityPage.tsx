import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Loading } from '../../core/loading';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import AccessCodePage from './AccessCodePage';
import BiometricOfferPage from './BiometricOfferPage';
import styles from './security.module.css';

/** Sets the access code and the biometrics, or removes the lock. */
export default observer(function SecurityPage() {
  const { lock } = useApp();
  const navigator = useNavigator();
  const kinds = useHolder(() => new Loading(() => lock.biometricKinds()));
  useEffect(() => void kinds.load(), [kinds]);
  // Another window of the browser may have set a code, which a change has to ask for.
  useEffect(() => void lock.load(), [lock]);

  const confirmCode = async () => (await navigator.push(AccessCodePage, { purpose: 'confirm' })) === 'done';
  const setCode = () => void navigator.push(AccessCodePage, { purpose: lock.hasCode ? 'change' : 'set' });
  const changeBiometrics = async () => {
    if (!(await confirmCode())) return;
    if (lock.takesBiometrics) await lock.setBiometrics(false);
    else if (await navigator.push(BiometricOfferPage, {})) await lock.setBiometrics(true);
  };
  const disable = async () => {
    if (await confirmCode()) await lock.disable();
  };

  return (
    <PageFrame bar={<TitleBar title={translate('Security')} />}>
      <div className={styles.page}>
        <Section look="card">
          <Row id="security.code" title={translate('Set password')} onPress={setCode} />
          {lock.isOn && !!kinds.value?.length && (
            <Row
              id="security.biometrics"
              title={translate(lock.takesBiometrics ? 'Disable biometric access' : 'Setup biometric access')}
              isAction
              onPress={() => void changeBiometrics()}
            />
          )}
        </Section>
        {lock.isOn && (
          <Section look="card" footer={translate('disable_security_hint')}>
            <Row
              id="security.disable"
              title={translate('Disable Security')}
              isDestructive
              onPress={() => void disable()}
            />
          </Section>
        )}
      </div>
    </PageFrame>
  );
});
