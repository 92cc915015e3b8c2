import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { RecordRow } from '../../controls/old/RecordRow';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { translate } from '../../core/texts/translate';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { Section } from '../../ui/rows/Section';
import { ChoicePage } from './ChoicePage';

interface ObjectPickerProps {
  objects: readonly ObjectRecord[];
  save: (chosen: readonly ObjectRecord[]) => Promise<void>;
}

/** Lets the user choose which objects of a project are shared with it; at first, all are ticked. */
export async function pickProjectObjects(navigator: AppNavigator, options: ObjectPickerProps): Promise<void> {
  await navigator.push(ObjectPicker, options);
}

const ObjectPicker = observer(function ObjectPicker(props: ObjectPickerProps & { close: () => void }) {
  const { objects, save, close } = props;
  const [chosenObjects, setChosenObjects] = useState(() => new Set(objects));
  const toggle = (record: ObjectRecord) => {
    const next = new Set(chosenObjects);
    if (!next.delete(record)) next.add(record);
    setChosenObjects(next);
  };
  const saveChoice = async () => {
    await save(objects.filter((record) => chosenObjects.has(record)));
    close();
  };
  return (
    <ChoicePage title={translate('Access to objects')} save={saveChoice}>
      <Section look="card">
        {objects.map((record) => (
          <RecordRow
            key={record.id}
            record={record}
            isChosen={chosenObjects.has(record)}
            onPress={() => toggle(record)}
          />
        ))}
      </Section>
    </ChoicePage>
  );
});
