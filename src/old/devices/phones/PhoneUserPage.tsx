import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { refusalText } from '../../../core/api/showRefusal';
import { phoneUsersOf, removePhoneUser } from '../../../core/objects/old/phoneUsers';
import { translate } from '../../../core/texts/translate';
import { confirmInSheet } from '../../../ui/dialogs/confirmInDialog';
import { useTyping } from '../../../ui/fields/useTyping';
import { useHolder } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { SettingsPage } from '../parts/SettingsPage';
import { PhoneUserEditor } from './phoneUserEditor';
import { PhoneUserForm } from './PhoneUserForm';

interface PhoneUserPageProps extends HolderProps {
  slot: number;
  close: () => void;
}

/** Edits a phone user, whom the controller calls and texts. */
export default observer(function PhoneUserPage({ holder, slot, close }: PhoneUserPageProps) {
  const { app, navigator } = useServices();
  const editor = useHolder(() => new PhoneUserEditor(holder, slot, app));
  const { storedUser } = editor;
  const { name = '', phone = '' } = { ...storedUser, ...editor.typedTexts };
  const nameTyping = useTyping(name, false, (name) => editor.setTyped({ name }));
  const phoneTyping = useTyping(phone, false, (phone) => editor.setTyped({ phone }));
  const [isConfirming, setConfirming] = useState(false);
  // The page stays open during a removal, which the cloud may still refuse.
  const isGone = !storedUser && !isConfirming;
  useEffect(() => {
    if (isGone) close();
  }, [isGone, close]);

  const remove = async () => {
    const user = phoneUsersOf(holder).find((other) => other.slot === slot);
    if (!user) return;
    setConfirming(true);
    await confirmInSheet(navigator, {
      title: translate('Remove user?'),
      confirmText: translate('Remove'),
      isDestructive: true,
      id: 'phones.remove',
      run: () => removePhoneUser(holder, user),
      errorText: refusalText,
    });
    setConfirming(false);
  };
  return (
    <SettingsPage title={storedUser?.name ?? ''}>
      {storedUser && (
        <>
          <PhoneUserForm
            user={storedUser}
            name={nameTyping}
            phone={phoneTyping}
            onSwitch={(switched) => editor.save(switched)}
          />
          <Section look="card">
            <Row
              title={translate('Remove')}
              isDestructive
              hidesChevron
              onPress={() => void remove()}
              id="phones.removeUser"
            />
          </Section>
        </>
      )}
    </SettingsPage>
  );
});
