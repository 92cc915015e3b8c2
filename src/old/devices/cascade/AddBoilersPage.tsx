import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { RecordRow } from '../../../controls/old/RecordRow';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Section } from '../../../ui/rows/Section';

interface AddBoilersPageProps {
  boilers: readonly ObjectRecord[];
  close: (ids?: number[]) => void;
}

/** Asks which boilers to add to a cascade. */
export const AddBoilersPage = observer(function AddBoilersPage({ boilers, close }: AddBoilersPageProps) {
  const [chosen, setChosen] = useState<readonly number[]>([]);
  const press = (id: number) =>
    setChosen(chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id]);
  const save = () => close(boilers.flatMap(({ id }) => (chosen.includes(id) ? id : [])));
  const action = (
    <Button kind="text" label={translate('Save')} isDisabled={!chosen.length} onPress={save} id="cascade.save" />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Добавление контура')} action={action} />}>
      <Section look="card">
        {boilers.map((boiler) => (
          <RecordRow
            key={boiler.id}
            record={boiler}
            isChosen={chosen.includes(boiler.id)}
            onPress={() => press(boiler.id)}
          />
        ))}
      </Section>
    </PageFrame>
  );
});
