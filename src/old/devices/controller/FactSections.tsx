import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { modelLineOfRecord } from '../../../controls/old/modelLineOfRecord';
import type { HolderProps } from '../../../controls/old/showRecord';
import { CopyButton } from '../../../controls/RowGroups';
import { isKind } from '../../../core/model/old/kinds';
import { translate } from '../../../core/texts/translate';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { updateFirmware } from '../parts/updateFirmware';
import PasswordPage from './PasswordPage';
import { hasSerialNumber, systemOf } from './system';

/** A controller's model, firmware, serial number and password. `children` stands after the model. */
export const FactSections = observer(function FactSections({
  holder,
  children,
}: HolderProps & { children: ReactNode }) {
  const navigator = useNavigator();
  const system = systemOf(holder);
  const model = modelLineOfRecord(system);
  const { firmware = '', radioFirmware = '', ident = '', imei } = system;
  const names = { main: translate('System firmware'), radio: translate('Radio firmware') };
  const versions = `${names.main}: ${firmware}. ${names.radio}: ${radioFirmware}`;
  return (
    <>
      <Section title={translate('System hardware version')} look="card">
        <Row
          title={isKind(system, 'system14727') ? 'VELNA' : 'qelvoControl'}
          value={model}
          trailing={
            <CopyButton
              isSmall
              text={`qelvoControl ${model}`}
              done={translate('Hardware version copied')}
              id="controller.model.copy"
            />
          }
          id="controller.model"
        />
      </Section>
      {children}
      <Section title={translate('Firmware')} look="card">
        <Row
          title={names.main}
          value={firmware}
          trailing={
            <CopyButton isSmall text={versions} done={translate('Version copied')} id="controller.firmware.copy" />
          }
          id="controller.firmware"
        />
        <Row title={names.radio} value={radioFirmware} id="controller.radioFirmware" />
        <Row
          title={translate('Update firmware')}
          isAction
          hidesChevron
          needsConnection
          onPress={() => void updateFirmware(navigator, system)}
          id="controller.update"
        />
      </Section>
      {hasSerialNumber(system) ? (
        <>
          <IdentSection title="S/N" value={ident} done={translate('S/N сopied')} />
          {imei && <IdentSection title="IMEI" value={imei} />}
        </>
      ) : (
        <IdentSection title="IMEI" value={ident} done={translate('IMEI сopied')} />
      )}
      <Section title={translate('Password')} look="card" footer={translate('ChangeSystemPAsswordHint')}>
        <Row
          title={translate('Change password')}
          needsConnection
          onPress={() => void navigator.push(PasswordPage, { holder })}
          id="controller.password"
        />
      </Section>
    </>
  );
});

function IdentSection({ title, value, done }: { title: string; value: string; done?: string }) {
  return (
    <Section title={title} look="card">
      <Row
        title={value}
        trailing={done && <CopyButton isSmall text={value} done={done} id="controller.ident.copy" />}
      />
    </Section>
  );
}
