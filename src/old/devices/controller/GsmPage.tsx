import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { CopyButton } from '../../../controls/RowGroups';
import type { GsmLinkRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import { type InputFilter, limitText } from '../../../ui/fields/inputFilters';
import { TextField } from '../../../ui/fields/TextField';
import { useTyping } from '../../../ui/fields/useTyping';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SettingsPage } from '../parts/SettingsPage';
import { dialledNumber, typedPhone } from '../phones/phoneText';
import { BalanceCodePage } from './BalanceCodePage';
import { setAlarmPhone, setBalanceCode } from './changes';
import styles from './controller.module.css';
import { useLink } from './system';

/** The GSM settings of a controller: the phone number for alarms, and the request of the balance. */
export default observer(function GsmPage({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { holder: gsm, link } = useLink(holder, 'gsm');
  const pickCode = async () => {
    const code = await navigator.push(BalanceCodePage, { currentCode: link?.balanceCode });
    if (gsm && code !== undefined && code !== (link?.balanceCode ?? '')) await setBalanceCode(gsm, code);
  };
  return (
    <SettingsPage title="GSM">
      <Section title="GSM" look="card">
        {gsm && link && <AlarmPhone holder={gsm} link={link} />}
        <Row
          title={translate('Balance')}
          value={link?.balanceCode}
          description={
            link?.balance && (
              <span className={styles.lines}>{`${translate('Last message from GSM operator')}:\n${link.balance}`}</span>
            )
          }
          onPress={() => void pickCode()}
          id="gsm.balance"
        />
      </Section>
    </SettingsPage>
  );
});

const limitLength = limitText({ characters: 13 });
const shortNumber: InputFilter = (before, after) => limitLength(before, dialledNumber(before, after));

/** The number that the controller calls in an alarm. It is sent once the user has left the field. */
const AlarmPhone = observer(function AlarmPhone({ holder, link }: HolderProps & { link: GsmLinkRecord }) {
  const { phone = '' } = link;
  const send = (typed: string) => void setAlarmPhone(holder, typed);
  const typing = useTyping(phone, false, (typed) => typedPhone(typed) !== phone && send(typedPhone(typed)));
  return (
    <TextField
      {...typing}
      look="row"
      kind="phone"
      label={translate('Alarm')}
      placeholder="+7 (900) 000 00 00"
      filter={shortNumber}
      onFocus={() => {
        typing.onFocus();
        if (!typing.value) typing.onChange('+');
      }}
      onEnter={(input) => {
        // Enter sends even an unchanged number again.
        if (input.value === phone) send(phone);
        input.blur();
      }}
      enterKeyHint="done"
      autoComplete="tel"
      trailing={
        <span className={styles.copy}>
          <CopyButton isSmall text={phone} done={translate('Phone copied')} id="gsm.phone.copy" />
        </span>
      }
      id="gsm.phone"
    />
  );
});
