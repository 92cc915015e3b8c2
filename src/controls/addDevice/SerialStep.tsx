import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { failureText } from '../../core/api/errorTexts';
import { commandFailureText } from '../../core/objects/commandResults';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { serialNumber } from '../../ui/fields/inputFilters';
import { TextField } from '../../ui/fields/TextField';
import { useNavigator } from '../../ui/navigation/page';
import { useTaskRunner } from '../../ui/useTaskRunner';
import styles from './addDevice.module.css';
import { LabelPicture } from './LabelPicture';
import { scanLabel } from './scanLabel';
import { isSerial, serialIn } from './serial';

interface SerialStepProps {
  /** Whether to ask for a controller's number, which has its own format. */
  isSystem?: boolean;
  /** If it fails, the form stays open and shows why. */
  submit: (serial: string) => Promise<unknown>;
  onDone: () => void;
}

/** A form for a serial number, typed or scanned. */
export const SerialStep = observer(function SerialStep({ isSystem = false, submit, onDone }: SerialStepProps) {
  const app = useApp();
  const navigator = useNavigator();
  const [serial, setSerial] = useState('');
  const [isScanning, setScanning] = useState(false);
  const [hasScanFailed, setScanFailed] = useState(false);
  // The cloud adds controllers, a controller adds devices: their errors differ.
  const { isBusy, error, run, forget } = useTaskRunner(
    isSystem ? failureText : commandFailureText,
    translate(isSystem ? 'Add system' : 'Add device'),
  );
  const clearError = () => {
    setScanFailed(false);
    forget();
  };
  const changeSerial = (text: string) => {
    setSerial(text);
    clearError();
  };
  const scan = async () => {
    setScanning(true);
    clearError();
    const scanned = await scanLabel({ app, navigator }, (code) => serialIn(code, isSystem));
    setScanning(false);
    if (scanned) setSerial(scanned);
    else setScanFailed(scanned === undefined);
  };
  const add = async () => {
    setScanFailed(false);
    await run(() => submit(serial), onDone);
  };
  const hint = isSystem
    ? translate('Find the serial number on the sticker under the device')
    : translate('Find the serial number on the device body or its packaging');
  return (
    <form
      className={styles.body}
      onSubmit={(event) => {
        event.preventDefault();
        if (!isScanning && isSerial(serial, isSystem)) void add();
      }}
    >
      <p>{hint}</p>
      <LabelPicture />
      <TextField
        label={translate('Serial number')}
        value={serial}
        onChange={changeSerial}
        filter={serialNumber(isSystem)}
        error={hasScanFailed ? translate('Could not scan QR code') : error}
        isDisabled={isBusy}
        autoComplete="off"
        trailing={
          <Button
            kind="round"
            icon="assets/icons/qr.svg"
            label={translate('Scan the code')}
            isDisabled={isBusy || isScanning}
            onPress={() => void scan()}
            id="add.scan"
          />
        }
        id="add.serial"
      />
      <Button
        label={translate('Add')}
        isSubmit
        isBusy={isBusy}
        isDisabled={!isSerial(serial, isSystem) || isScanning}
        id="add.submit"
      />
    </form>
  );
});
