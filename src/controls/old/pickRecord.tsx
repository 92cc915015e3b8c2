import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { JsonMap } from '../../core/json/json';
import { ObjectPages } from '../../core/lists/old/oldLists';
import { controllerNamesOf } from '../../core/model/old/controllerNames';
import { DeviceRecord } from '../../core/model/old/records/devices';
import { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { useTaskRunner } from '../../ui/useTaskRunner';
import { PickList } from '../picker/PickList';
import { RecordRow } from './RecordRow';

export interface RecordQuestion {
  /** The list's path after "objects/". */
  list: string;
  params?: JsonMap;
  title?: string;
  emptyText?: string;
  emptyHint?: string;
  /** Shown above the list; the cloud may not know these records. */
  topRecords?: readonly ObjectRecord[];
  chosen?: readonly ObjectRecord[];
  isMultiple?: boolean;
  /** Whether a tap only marks an object, until the user taps "Save". Always so for several objects. */
  hasSave?: boolean;
  /** The label of a button that resolves to an empty list. */
  clearLabel?: string;
  /** Called with several chosen objects before the page closes. If it resolves to false, the page stays open. */
  save?: (records: ObjectRecord[]) => Promise<boolean>;
}

/** Lets the user choose objects of the old cabinet; undefined if he leaves without a choice. */
export function pickRecord(navigator: AppNavigator, question: RecordQuestion): Promise<ObjectRecord[] | undefined> {
  return navigator.push(RecordPicker, question);
}

const keyOf = ({ id, name }: ObjectRecord) => (id < 0 ? name : id);

type PickerProps = RecordQuestion & { close: (records?: ObjectRecord[]) => void };

const RecordPicker = observer(function RecordPicker(props: PickerProps) {
  const {
    list: name,
    params = {},
    title,
    emptyText,
    emptyHint,
    topRecords = [],
    chosen = [],
    isMultiple,
    hasSave = isMultiple,
    clearLabel,
    save,
    close,
  } = props;
  const { oldCabinet } = useApp();
  const list = useHolder(() => {
    const chosenInCloud = chosen.filter((record) => record.id >= 0 && !topRecords.includes(record));
    return new ObjectPages(
      oldCabinet,
      name,
      params,
      chosenInCloud.map(({ json }) => json),
    );
  });
  const [markedRecords, setMarkedRecords] = useState(() => new Map(chosen.map((record) => [keyOf(record), record])));
  // `save` tells the user why it has failed.
  const { isBusy: isSaving, run } = useTaskRunner(() => {});

  const submit = (records: ObjectRecord[]) =>
    run(async () => {
      if (!save || (await save(records))) close(records);
    });
  const pressRecord = (record: ObjectRecord) => {
    if (isSaving) return;
    if (!hasSave) return close([record]);
    const next = new Map(isMultiple ? markedRecords : []);
    if (markedRecords.has(keyOf(record))) next.delete(keyOf(record));
    else next.set(keyOf(record), record);
    setMarkedRecords(next);
  };
  const controllers = controllerNamesOf(list.visible.map((json) => new ObjectRecord(json)));
  const rows = (records: readonly ObjectRecord[]) => (
    <Section look="card">
      {records.map((record) => (
        <RecordRow
          key={keyOf(record)}
          record={record}
          controller={
            controllers.size > 1 && record instanceof DeviceRecord ? controllers.get(record.systemId) : undefined
          }
          isChosen={hasSave ? markedRecords.has(keyOf(record)) : undefined}
          isSelected={(!hasSave && markedRecords.has(keyOf(record))) || undefined}
          onPress={() => pressRecord(record)}
        />
      ))}
    </Section>
  );
  const saveButton = hasSave && (
    <Button
      kind="text"
      label={translate('Save')}
      isBusy={isSaving}
      onPress={() => void submit([...markedRecords.values()])}
      id="picker.save"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={title ?? translate('Select device')} action={saveButton} />}>
      <PickList
        list={list}
        items={list.visible}
        onRetry={() => list.retry()}
        textOf={(json) => parseObjectRecord(json).name}
        emptyText={emptyText ?? translate('No suitable object')}
        emptyHint={emptyHint}
        header={topRecords.length > 0 && rows(topRecords)}
        footer={clearLabel && <Button kind="plain" label={clearLabel} onPress={() => close([])} id="picker.clear" />}
      >
        {(found) => rows(found.map((json) => parseObjectRecord(json)))}
      </PickList>
    </PageFrame>
  );
});
