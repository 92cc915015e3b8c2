import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { balanceRequestCodes } from '../../../core/model/old/choices';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { ChoiceList } from '../../../ui/choices/ChoiceList';
import { TextField } from '../../../ui/fields/TextField';
import { Icon } from '../../../ui/icons/Icon';
import { Section } from '../../../ui/rows/Section';
import { useOnlineSave } from '../../../ui/useOnlineSave';
import { SettingsPage } from '../parts/SettingsPage';
import styles from './controller.module.css';

/** Asks for the code that requests the balance from a mobile operator: a usual one, or the user's own. */
export const BalanceCodePage = observer(function BalanceCodePage(props: {
  currentCode?: string;
  close: (code?: string) => void;
}) {
  const { currentCode = '', close } = props;
  /** Undefined for the user's own code. */
  const [usualCode, setUsualCode] = useState(balanceRequestCodes.find(({ code }) => code === currentCode)?.code);
  const [ownCode, setOwnCode] = useState(usualCode ? '' : currentCode);
  const save = useOnlineSave(() => close(usualCode ?? ownCode));
  return (
    <SettingsPage
      title={translate('Balance')}
      action={<Button kind="text" label={translate('Save')} onPress={save} id="balance.save" />}
    >
      <Section look="card">
        <ChoiceList
          label={translate('Balance')}
          options={balanceRequestCodes.map(({ name, code }) => ({ value: code, label: code + name }))}
          value={usualCode}
          onChoose={setUsualCode}
          id="balance.code"
        />
        <div className={styles.ownCode} onClick={() => setUsualCode(undefined)}>
          <span className={styles.mark}>{usualCode === undefined && <Icon name="check" size={20} />}</span>
          <TextField
            look="row"
            placeholder={translate('User value')}
            value={ownCode}
            onChange={(typed) => {
              setOwnCode(typed);
              setUsualCode(undefined);
            }}
            onEnter={save}
            autoComplete="off"
            id="balance.own"
          />
        </div>
      </Section>
    </SettingsPage>
  );
});
