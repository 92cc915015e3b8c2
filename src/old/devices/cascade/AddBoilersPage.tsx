/*
 * Lets the user tick boilers in a list and hands the chosen ids to the caller through close. The
 * ticks live in the page's own state, and the page changes no cascade itself. With no boilers to
 * offer, a notice takes the list's place.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { RecordRow } from '../../../controls/old/RecordRow';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Section } from '../../../ui/rows/Section';
import { EmptyState } from '../../../ui/states/EmptyState';
import { useOnlineSave } from '../../../ui/useOnlineSave';

interface AddBoilersPageProps {
  boilers: readonly ObjectRecord[];
  close: (ids?: number[]) => void;
}

/** Asks which boilers to add to a cascade. */
export const AddBoilersPage = observer(function AddBoilersPage({ boilers, close }: AddBoilersPageProps) {
  const [chosenIds, setChosenIds] = useState<readonly number[]>([]);
  // Builds a new array each time, because React skips a render when the state is the same object.
  const toggle = (id: number) =>
    setChosenIds(chosenIds.includes(id) ? chosenIds.filter((other) => other !== id) : [...chosenIds, id]);
  // Filtering the list, not passing chosenIds, returns the ids in the list's order: with 1, 2, 3
  // shown, ticking 3 and then 1 gives [1, 3].
  const save = useOnlineSave(() => close(boilers.map(({ id }) => id).filter((id) => chosenIds.includes(id))));
  const action = (
    <Button kind="text" label={translate('Save')} isDisabled={!chosenIds.length} onPress={save} id="cascade.save" />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Добавление контура')} action={action} />}>
      {boilers.length ? (
        <Section look="card">
          {boilers.map((boiler) => (
            <RecordRow
              key={boiler.id}
              record={boiler}
              isChosen={chosenIds.includes(boiler.id)}
              onPress={() => toggle(boiler.id)}
            />
          ))}
        </Section>
      ) : (
        <EmptyState icon="check" title={translate('cascade.complete')} />
      )}
    </PageFrame>
  );
});
