import { observer } from 'mobx-react-lite';
import { showFailure } from '../../../controls/showFailure';
import { refusalText } from '../../../core/api/showRefusal';
import { readJsonPath } from '../../../core/json/read';
import { isKind } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { decide } from '../../../ui/decide/decide';
import type { Step } from '../../../ui/decide/decision';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { useIsShown } from '../../../ui/navigation/page';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import styles from './updateFirmware.module.css';

interface UpdateOptions {
  /** A further note for the user. */
  note?: string;
  /** Whether to leave out the devices that belong to this one. */
  isSingle?: boolean;
}

interface Outcome {
  isSent: boolean;
  text: string;
}

/** The version that the cloud offers for a device, such as "firmware 21 of 11.11.2026", and what is new in it. */
export function offeredFirmware({ json }: ObjectRecord): { title?: string; description?: string } {
  const readText = (key: string) => readJsonPath(['firmware_info', key], json, 'text') || undefined;
  const version = readText('version');
  const date = readText('version_date');
  const title = version && (date ? translate('firmware.of', version, date) : translate('firmware.version', version));
  return { title, description: readText('description') };
}

export const batteryNotice = (record: ObjectRecord) =>
  translate(isKind(record, 'system14726') ? 'firmware.needsBatteries' : 'firmware.needsBattery');

/** Updates an old-cabinet device or controller after a confirmation, and shows whether the command was sent. */
export async function updateFirmware(
  navigator: AppNavigator,
  record: ObjectRecord,
  { note, isSingle = false }: UpdateOptions = {},
): Promise<void> {
  const offer = record instanceof SystemRecord ? {} : offeredFirmware(record);
  const paragraphs = [offer.description, batteryNotice(record), note].filter((text) => text !== undefined);
  await decide(navigator, async (ask) => {
    const outcome = await ask<Outcome>({
      id: 'question',
      title: offer.title ?? translate('Update firmware'),
      content: (step) => (
        <Question
          paragraphs={paragraphs}
          step={step}
          path={isSingle ? 'update_single_device' : 'update_device'}
          id={record.id}
        />
      ),
    });
    await ask<void>({
      id: 'outcome',
      title: translate(outcome.isSent ? 'Команда отправлена' : 'Не удалось отправить'),
      canGoBack: false,
      content: (step) => (
        <div className={styles.step} role="status">
          <Paragraphs texts={outcome.isSent && note ? [outcome.text, note] : [outcome.text]} />
          <Button
            kind={outcome.isSent ? 'plain' : 'danger'}
            icon={outcome.isSent ? 'check' : 'alert'}
            label={translate('Close')}
            onPress={() => step.answer()}
            id="firmware.close"
          />
        </div>
      ),
    });
  });
}

interface QuestionProps {
  paragraphs: readonly string[];
  path: 'update_device' | 'update_single_device';
  id: number;
  step: Step<Outcome>;
}

const Question = observer(function Question({ paragraphs, path, id, step }: QuestionProps) {
  const { oldCabinet, notices } = useApp();
  const isShown = useIsShown();
  const { isBusy, run } = useTaskRunner((failure) => {
    if (isShown()) step.answer({ isSent: false, text: refusalText(failure) });
    else showFailure(notices, failure, translate('Update firmware'));
  });
  const send = () =>
    run(
      () => oldCabinet.legacyRequest(`v1/task/${path}`, { params: { object_id: id }, version: 1, quiet: true }),
      () => {
        const text = translate('Firmware update command sended');
        if (!isShown()) notices.show({ title: text, tone: 'success' });
        step.answer({ isSent: true, text });
      },
    );
  return (
    <div className={styles.step}>
      <Paragraphs texts={paragraphs} />
      <Button
        icon="assets/icons/update.svg"
        label={translate('Update firmware')}
        isBusy={isBusy}
        onPress={() => void send()}
        id="firmware.update"
      />
      <Button kind="plain" label={translate('Cancel')} onPress={() => step.cancel()} id="firmware.cancel" />
    </div>
  );
});

const Paragraphs = ({ texts }: { texts: readonly string[] }) => texts.map((text) => <p key={text}>{text}</p>);
