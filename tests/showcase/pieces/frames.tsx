/*
 * Shows a dialog, a sheet and a confirmation, and what each of them answers. The navigator opens
 * the frame and gives it `close`; the argument passed to it becomes the value of the promise,
 * which Frames prints as JSON.
 */
import { useRef, useState } from 'react';
import { Button } from '../../../src/ui/basics/Button';
import { TextField } from '../../../src/ui/fields/TextField';
import { confirm } from '../../../src/ui/frames/confirm';
import { EditorDialog } from '../../../src/ui/frames/EditorDialog';
import { SheetFrame } from '../../../src/ui/frames/SheetFrame';
import { useNavigator } from '../../../src/ui/navigation/page';
import { Row } from '../../../src/ui/rows/Row';
import { Section } from '../../../src/ui/rows/Section';

const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/**
 * Saving answers with the typed name, cancelling with undefined. An emptied field is still saved
 * as '', which differs from cancelling.
 */
function NameDialog({ close }: { close: (name?: string) => void }) {
  const [name, setName] = useState('Гостиная');
  return (
    <EditorDialog title="Название помещения" onCancel={() => close()} onSave={() => close(name)}>
      <TextField placeholder="Название" value={name} onChange={setName} autoFocus id="name" />
    </EditorDialog>
  );
}

/**
 * The rows answer 1 to 20 and the footer button 0, so a caller has to compare with undefined and
 * not test for a falsy value. Twenty rows give the sheet enough to scroll while the footer stays
 * in use.
 */
function SensorSheet({ close }: { close: (sensor?: number) => void }) {
  return (
    <SheetFrame
      title="Датчик"
      onCancel={() => close()}
      footer={<Button label="Добавить датчик" onPress={() => close(0)} />}
    >
      <Section look="card">
        {Array.from({ length: 20 }, (_, at) => (
          <Row key={at} title={`Датчик ${at + 1}`} onPress={() => close(at + 1)} hidesChevron />
        ))}
      </Section>
    </SheetFrame>
  );
}

/** Buttons that open a frame, and its result. */
export function Frames() {
  const navigator = useNavigator();
  const [answer, setAnswer] = useState('');
  // A ref, so the count is kept between renders and raising it causes none.
  const attempts = useRef(0);
  // Cancelling prints 'nothing', since JSON.stringify returns undefined for undefined.
  const show = (question: Promise<unknown>) =>
    void question.then((value) => setAnswer(JSON.stringify(value) ?? 'nothing'));
  // The wait leaves time to see the confirmation at work.
  const remove = async () => {
    await wait(600);
    // The count is read before it is raised: the first call sees 0 and fails, the second sees 1
    // and succeeds. Confirming twice thus shows the error and then the success; later attempts
    // succeed too until the piece is mounted again.
    if (attempts.current++ === 0) throw new Error('Нет связи с системой');
  };
  return (
    <div style={{ display: 'grid', gap: 16, padding: 16 }}>
      <Button id="dialog" label="Название" onPress={() => show(navigator.dialog(NameDialog, {}))} />
      <Button id="sheet" label="Датчик" onPress={() => show(navigator.sheet(SensorSheet, {}))} />
      <Button
        id="confirm"
        label="Удалить"
        onPress={() =>
          show(
            confirm(navigator, {
              title: 'Удалить проект «Дом»?',
              message: 'Устройства на нём останутся.',
              confirmText: 'Удалить',
              isDestructive: true,
              run: remove,
              // The cast holds because `remove` throws nothing but an Error.
              errorText: (error) => (error as Error).message,
            }),
          )
        }
      />
      <output data-testid="answer">{answer}</output>
    </div>
  );
}
