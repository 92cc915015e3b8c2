import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import { lazy } from '../../ui/navigation/lazy';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { channels, channelsOf } from '../contacts/channels';
import styles from '../contacts/contacts.module.css';
import { ContactsDraft } from '../contacts/contactsDraft';
import { contactTitle } from '../contacts/contactTitle';
import { SaveBar } from '../contacts/SaveBar';
import settings from '../settings.module.css';
import { UnsavedGuard } from '../UnsavedGuard';
import type { KindProps } from './kind';

const ContactPage = lazy(() => import('../contacts/ContactPage'));

/** The people whom a controller calls and texts. */
export default observer(function ContactsSetting({ object, control, title }: KindProps<'contacts'>) {
  const { foreground } = useApp();
  const navigator = useNavigator();
  const draft = useHolder(() => new ContactsDraft(object, control, foreground));
  const shownChannels = channelsOf(control.channels);
  const { contacts } = draft;
  return (
    <>
      <UnsavedGuard draft={draft} save={() => draft.save()} />
      <div className={settings.rows}>
        <Row title={title} description={!contacts.length && translate('No contacts')} />
        {contacts.map((contact) => (
          <Row
            key={contact.slot}
            title={<span className={contact.name ? undefined : styles.nameless}>{contactTitle(contact)}</span>}
            description={contact.phone || translate('Not set')}
            trailing={
              <div className={styles.channels}>
                {shownChannels.map(
                  (channel) =>
                    contact.notifications[channel] && (
                      <Icon
                        key={channel}
                        name={channels[channel].icon}
                        size={18}
                        label={translate(channels[channel].text)}
                      />
                    ),
                )}
              </div>
            }
            onPress={() => void navigator.push(ContactPage, { draft, slot: contact.slot, shownChannels })}
            id={`contacts.${contact.slot}`}
          />
        ))}
      </div>
      {contacts.length > 0 && <SaveBar draft={draft} />}
    </>
  );
});
