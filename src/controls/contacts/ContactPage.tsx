import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { translate } from '../../core/texts/translate';
import { limitText } from '../../ui/fields/inputFilters';
import { TextField } from '../../ui/fields/TextField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import { type Channel, channels } from './channels';
import { nameLimit, phoneProblem, storedPhone } from './contacts';
import styles from './contacts.module.css';
import type { ContactsDraft } from './contactsDraft';
import { contactTitle } from './contactTitle';
import { SaveBar } from './SaveBar';

interface ContactPageProps {
  draft: ContactsDraft;
  slot: number;
  shownChannels: readonly Channel[];
  close: () => void;
}

const digitsAndPlus = limitText({ allowed: '0-9+' });

/** Edits one contact. All changed contacts are saved together. */
export default observer(function ContactPage({ draft, slot, shownChannels, close }: ContactPageProps) {
  const contact = draft.contacts.find((known) => known.slot === slot);
  const isGone = !contact;
  useEffect(() => {
    if (isGone) close();
  }, [isGone, close]);
  if (!contact) return <PageFrame bar={<TitleBar title="" />}>{null}</PageFrame>;
  const { isEditable } = draft;
  const phoneError = phoneProblem(contact);
  return (
    <PageFrame bar={<TitleBar title={contactTitle(contact)} />}>
      <div className={styles.page}>
        <div className={styles.fields}>
          <TextField
            label={translate('Name')}
            value={contact.name}
            onChange={(name) => draft.change(slot, { name })}
            filter={nameLimit}
            isDisabled={!isEditable}
            autoComplete="off"
            id="contact.name"
          />
          <TextField
            kind="phone"
            label={translate('Phone number')}
            value={contact.phone}
            onChange={(phone) => draft.change(slot, { phone: storedPhone(phone) })}
            filter={digitsAndPlus}
            error={phoneError}
            isDisabled={!isEditable}
            autoComplete="off"
            id="contact.phone"
          />
        </div>
        {shownChannels.length > 0 && (
          <Section look="card" title={translate('Notifications')}>
            {shownChannels.map((channel) => (
              <SwitchRow
                key={channel}
                title={translate(channels[channel].text)}
                leading={channels[channel].icon}
                bound={{
                  value: contact.notifications[channel],
                  isBusy: false,
                  isEnabled: isEditable,
                  set: (isOn) => draft.change(slot, { notifications: { ...contact.notifications, [channel]: isOn } }),
                }}
                id={`contact.notification.${channel}`}
              />
            ))}
          </Section>
        )}
        <SaveBar draft={draft} />
      </div>
    </PageFrame>
  );
});
