import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { isNetworkPassword, longestNetworkPassword } from '../../../core/model/wifiCredentials';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { CheckBox } from '../../../ui/basics/CheckBox';
import type { Step } from '../../../ui/decide/decision';
import { byteLimit } from '../../../ui/fields/inputFilters';
import { TextField } from '../../../ui/fields/TextField';
import styles from './steps.module.css';

/** Asks for the password of a network; '' if the network is open. */
export const PasswordStep = observer(function PasswordStep({ step }: { step: Step<string> }) {
  const [password, setPassword] = useState('');
  const [isOpen, setOpen] = useState(false);
  const isReady = isOpen || isNetworkPassword(password);
  return (
    <form
      className={styles.body}
      onSubmit={(event) => {
        event.preventDefault();
        if (isReady) step.answer(isOpen ? '' : password);
      }}
    >
      <TextField
        label={translate('password')}
        kind="password"
        value={isOpen ? '' : password}
        onChange={setPassword}
        filter={byteLimit(longestNetworkPassword)}
        isDisabled={isOpen}
        autoComplete="off"
        id="wifi.password"
      />
      <CheckBox isChecked={isOpen} onChange={setOpen} id="wifi.open">
        {translate('Wi-Fi setup open network')}
      </CheckBox>
      <Button label={translate('Continue')} isSubmit isDisabled={!isReady} id="wifi.continue" />
    </form>
  );
});
