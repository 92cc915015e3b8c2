import { observer } from 'mobx-react-lite';
import { ControllerPicture } from '../../../controls/hardware/ControllerPicture';
import { modelLineOfRecord } from '../../../controls/old/modelLineOfRecord';
import { Commands } from '../../../core/api/old/commands';
import { showRefusal } from '../../../core/api/showRefusal';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import styles from './adding.module.css';
import { type GuidedPort, type GuideStep, portGuide } from './portGuides';

interface PortGuidePageProps {
  port: GuidedPort;
  /** The controller or the LoRa adapter that gets the devices. */
  record: ObjectRecord;
  close: (isReady?: boolean) => void;
}

/** Explains how to connect new devices to a port, with a button that presses "УСТ" remotely. */
export default observer(function PortGuidePage({ port, record, close }: PortGuidePageProps) {
  const { platform } = useApp();
  const { title, devices, heading, steps, video, help } = portGuide(port, record);
  const readyButton = <Button kind="text" label={translate('Ready')} onPress={() => close(true)} id="ports.ready" />;
  return (
    <PageFrame bar={<TitleBar title={title} action={readyButton} />}>
      <article className={styles.page}>
        {devices && (
          <section className={styles.devices}>
            <h2>{translate('Поддерживаемые датчики:')}</h2>
            <p>{devices}</p>
          </section>
        )}
        <h2>{heading ?? translate('Пошаговая инструкция:')}</h2>
        <ol className={styles.steps}>
          {steps.map((step) => (
            <li key={step.text}>
              <p>{step.text}</p>
              <Picture picture={step.picture} record={record} isAdapter={port === 'adapter'} />
              {step.hasSetButton && <SetButton record={record} isAdapter={port === 'adapter'} />}
            </li>
          ))}
        </ol>
      </article>
      {video && (
        <Section look="card">
          <Row
            title={translate('Подробная видеоинструкция')}
            leading="assets/icons/img-play-login.svg"
            onPress={() => void platform.openOutside(video)}
            id="ports.video"
          />
        </Section>
      )}
      <article className={styles.page}>
        <section className={styles.help}>
          <h2>{translate('Не получилось')}</h2>
          <p>{help}</p>
        </section>
      </article>
    </PageFrame>
  );
});

interface PartProps {
  record: ObjectRecord;
  isAdapter: boolean;
}

function Picture({ picture, record, isAdapter }: PartProps & Pick<GuideStep, 'picture'>) {
  if (!picture) return null;
  if (picture === 'magnet') return <Magnet />;
  // LoRa adapters were introduced with this line of controllers.
  const line = isAdapter ? '4.0' : modelLineOfRecord(record);
  return <ControllerPicture line={line} port={picture === 'set' ? undefined : picture.port} />;
}

const SetButton = observer(function SetButton({ record, isAdapter }: PartProps) {
  const { oldCabinet, notices } = useApp();
  // On a slow network, a second tap would press the button twice.
  const { isBusy, run } = useTaskRunner((failure) => showRefusal(notices, failure));
  const sendSet = () =>
    run(async () => {
      if (isAdapter) {
        const params = { object_id: record.id };
        await oldCabinet.legacyRequest('v1/task/add_lora_adapter_device', { params, version: 1, quiet: true });
      } else await new Commands(oldCabinet).sendCommand(record, 'send_command_to_3x_system', { command: 'ust' });
      notices.show({ title: translate('Команда отправлена.'), tone: 'success' });
    });
  return <Button label={translate('SET')} isBusy={isBusy} onPress={() => void sendSet()} id="ports.set" />;
});

/** A magnet held to the mark on a radio sensor. */
const Magnet = () => (
  <svg className={styles.wiring} viewBox="0 0 300 110" aria-hidden>
    <rect x="60" y="10" width="90" height="90" rx="14" />
    <circle cx="84" cy="32" r="4" />
    <path d="M150 46v18" strokeWidth="5" data-port />
    <path d="M166 45q6 10 0 20M176 40q9 15 0 30" />
    <path d="M240 35h-24a20 20 0 0 0 0 40h24v-13h-24a7 7 0 0 1 0-14h24zM230 35v13M230 62v13" data-port />
  </svg>
);
