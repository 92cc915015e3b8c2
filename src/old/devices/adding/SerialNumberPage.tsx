import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { LabelPicture } from '../../../controls/addDevice/LabelPicture';
import { scanLabel } from '../../../controls/addDevice/scanLabel';
import { applyFilter, findSerialNumber } from '../../../controls/addDevice/serial';
import {
  classifyAnswer,
  errorCodes,
  failureDetails,
  isFailedAnswer,
  isRefusal,
  ServerFailure,
} from '../../../core/api/errors';
import { systemOwnerIn, systemTaken } from '../../../core/api/errorTexts';
import { showRefusal } from '../../../core/api/showRefusal';
import type { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { labelCode } from '../../../ui/fields/inputFilters';
import { TextField } from '../../../ui/fields/TextField';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Section } from '../../../ui/rows/Section';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import styles from './adding.module.css';

const serialNumberLength = 12;

interface SerialNumberPageProps {
  /** The controller that gets the device; without it, the number adds a controller to the account. */
  system?: SystemRecord;
  close: (isAdded?: boolean) => void;
}

/** Adds a device or a controller by the serial number on its label. */
export default observer(function SerialNumberPage({ system, close }: SerialNumberPageProps) {
  const app = useApp();
  const navigator = useNavigator();
  const { oldCabinet, notices, session } = app;
  const [number, setNumber] = useState('');
  const { isBusy, run } = useTaskRunner((failure) => {
    if (system && failure instanceof ServerFailure)
      notices.show({ title: translate('adding.alreadyAdded'), tone: 'error' });
    else showRefusal(notices, failure);
  });

  const scan = () =>
    run(async () => {
      const scanned = await scanLabel({ app, navigator }, (code) => applyFilter(findSerialNumber(code), labelCode));
      if (scanned) setNumber(scanned);
      else if (scanned === undefined) notices.show({ title: translate('Could not scan QR code'), tone: 'error' });
    });
  const register = () =>
    system
      ? oldCabinet.legacyRequest('v1/task/add_device_by_sn', {
          params: { serial_number: number, object_id: system.id },
          version: 1,
          quiet: true,
        })
      : oldCabinet.legacyRequest('user/registrate_3x_system', { params: { ident: number }, quiet: true });
  /** The number that was last sent without an answer: the cloud may have added the controller. */
  const unansweredNumber = useRef<string>(undefined);
  /** Whether the cloud refuses a controller because an earlier try has added it for this user. */
  const wasAddedBefore = (failure: unknown) => {
    const answer = failureDetails(failure) ?? {};
    const isTaken = errorCodes(answer).includes(systemTaken);
    return isTaken && number === unansweredNumber.current && session.isAccount(systemOwnerIn(answer));
  };
  const add = async () => {
    const isImei = /^\d{15}$/.test(number);
    const isWellFormed = number.length === serialNumberLength || (!system && isImei);
    if (!isWellFormed)
      return notices.show({
        title: translate(system ? 'Serial number' : 'IMEI or Serial number'),
        details: translate(system ? 'adding.serialForm' : 'adding.numberForm'),
        tone: 'error',
      });
    await run(async () => {
      try {
        const answer = await register();
        // The cloud can report a device that was added before in a response that isn't marked as a failure.
        if (isFailedAnswer(answer)) throw classifyAnswer(answer);
      } catch (failure) {
        if (!isRefusal(failure)) unansweredNumber.current = number;
        if (!wasAddedBefore(failure)) throw failure;
      }
      notices.show({ title: translate(system ? 'adding.deviceAdded' : 'adding.systemAdded'), tone: 'success' });
      close(true);
    });
  };

  const action = (
    <Button kind="text" label={translate('Add')} isBusy={isBusy} onPress={() => void add()} id="add.submit" />
  );
  return (
    <PageFrame bar={<TitleBar title={translate(system ? 'Adding by S/N' : 'System adding')} action={action} />}>
      <Section
        title={translate(system ? 'Serial number' : 'Controller')}
        look="card"
        footer={<span className={styles.hint}>{translate(system ? 'adding.labelHint' : 'adding.systemHint')}</span>}
      >
        <TextField
          look="row"
          label={translate('S/N')}
          placeholder={translate('S/N')}
          value={number}
          onChange={setNumber}
          filter={labelCode}
          isDisabled={isBusy}
          autoComplete="off"
          onEnter={(input) => {
            input.blur();
            void add();
          }}
          enterKeyHint="done"
          trailing={
            <span className={styles.scan}>
              <Button
                kind="round"
                icon="assets/icons/qr.svg"
                label={translate('Scan the code')}
                isDisabled={isBusy}
                onPress={() => void scan()}
                id="add.scan"
              />
            </span>
          }
          id="add.serial"
        />
      </Section>
      {!system && (
        <div className={styles.picture}>
          <LabelPicture />
        </div>
      )}
    </PageFrame>
  );
});
