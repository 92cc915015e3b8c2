import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { balanceRequestCodes } from '../../../core/model/old/choices';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { ChoiceList } from '../../../ui/choices/ChoiceList';
import { TextField } from '../../../ui/fields/TextField';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Section } from '../../../ui/rows/Section';
import { useOnlineSave } from '../../../ui/useOnlineSave';
import styles from './controller.module.css';

const customIndex = balanceRequestCodes.length - 1;
const indexOfCode = (code: string) => {
  const at = balanceRequestCodes.findIndex((known, place) => place !== customIndex && known.code === code);
  return at < 0 ? customIndex : at;
};

/** Asks for the code that requests the balance from a mobile operator: a usual one, or the user's own. */
export const BalanceCodePage = observer(function BalanceCodePage(props: {
  currentCode?: string;
  close: (code?: string) => void;
}) {
  const { currentCode = '', close } = props;
  const [chosenIndex, setChosenIndex] = useState(indexOfCode(currentCode));
  const [customCode, setCustomCode] = useState(chosenIndex === customIndex ? currentCode : '');
  const save = useOnlineSave(() =>
    close(chosenIndex === customIndex ? customCode : balanceRequestCodes[chosenIndex]!.code),
  );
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
              label: value === customIndex ? translate(name) : code + name,
            }))}
            value={chosenIndex}
            onChoose={setChosenIndex}
            id="balance.code"
          />
          <TextField
            look="row"
            placeholder={translate('User value')}
            value={customCode}
            onChange={(typed) => {
              setCustomCode(typed);
              setChosenIndex(customIndex);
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
