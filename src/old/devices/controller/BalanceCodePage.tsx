import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { balanceRequestCodes } from '../../../core/model/choices';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { ChoiceList } from '../../../ui/choices/ChoiceList';
import { TextField } from '../../../ui/fields/TextField';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Section } from '../../../ui/rows/Section';
import styles from './controller.module.css';

const own = balanceRequestCodes.length - 1;
const placeOf = (code: string) => {
  const at = balanceRequestCodes.findIndex((known, place) => place !== own && known.code === code);
  return at < 0 ? own : at;
};

/** Asks for the code that requests the balance from a mobile operator: a usual one, or the user's own. */
export const BalanceCodePage = observer(function BalanceCodePage(props: {
  known?: string;
  close: (code?: string) => void;
}) {
  const { known = '', close } = props;
  const [chosen, setChosen] = useState(placeOf(known));
  const [text, setText] = useState(chosen === own ? known : '');
  const save = () => close(chosen === own ? text : balanceRequestCodes[chosen]!.code);
  return (
    <PageFrame
      bar={
        <TitleBar
          title={translate('Balance')}
          action={<Button kind="text" label={translate('Save')} onPress={save} id="balance.save" />}
        />
      }
    >
      <div className={styles.page}>
        <Section look="card">
          <ChoiceList
            label={translate('Balance')}
            options={balanceRequestCodes.map(({ name, code }, value) => ({
              value,
              label: value === own ? translate(name) : code + name,
            }))}
            value={chosen}
            onChoose={setChosen}
            id="balance.code"
          />
          <TextField
            look="row"
            placeholder={translate('User value')}
            value={text}
            onChange={(typed) => {
              setText(typed);
              setChosen(own);
            }}
            onEnter={save}
            autoComplete="off"
            id="balance.own"
          />
        </Section>
      </div>
    </PageFrame>
  );
});
