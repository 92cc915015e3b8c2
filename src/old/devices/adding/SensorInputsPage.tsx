import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ControllerPicture } from '../../../controls/hardware/ControllerPicture';
import { modelLineOfRecord } from '../../../controls/old/modelLineOfRecord';
import { UnsavedGuard } from '../../../controls/UnsavedGuard';
import { showRefusal } from '../../../core/api/showRefusal';
import { Loading } from '../../../core/loading';
import type { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import { pickOption } from '../../../ui/choices/pickOption';
import { LoadedPage } from '../../../ui/frames/LoadedPage';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import styles from './adding.module.css';
import { inputChoices, inputCount, readInputs, sendInputs } from './sensorInputs';

interface SensorInputsPageProps {
  system: SystemRecord;
  close: (isSent?: boolean) => void;
}

/** Lets the user choose which sensor is wired to each of the inputs Д1 to Д5. */
export default observer(function SensorInputsPage({ system, close }: SensorInputsPageProps) {
  const { app, hub, navigator } = useServices();
  const { oldCabinet, notices, foreground } = app;
  const { sentInputs } = hub;
  const [storedTypes] = useState(() => new Loading(() => readInputs(oldCabinet, system, sentInputs)));
  const [changedTypes, setChangedTypes] = useState<ReadonlyMap<number, number>>(new Map());
  const [isSaving, setSaving] = useState(false);
  const isSingle = inputCount(system) === 1;

  const pickType = async (index: number, value: number) => {
    const options = inputChoices.map(({ type, name }) => ({ value: type, label: translate(name) }));
    const type = await pickOption(navigator, { title: `Д${index + 1}`, options, value, id: 'inputs.type' });
    if (type !== undefined) setChangedTypes((before) => new Map(before).set(index, type));
  };
  const save = async () => {
    // The types are sent even if the app goes to the background while the cloud's are being fetched.
    const endWork = foreground.keepActive();
    setSaving(true);
    try {
      // The cloud takes all inputs together, and another phone may have changed some since the page opened.
      const types = await readInputs(oldCabinet, system, sentInputs);
      const newTypes = types.map((type, at) => changedTypes.get(at) ?? type);
      await sendInputs(oldCabinet, system, newTypes, sentInputs);
      close(true);
    } catch (failure) {
      showRefusal(notices, failure);
      throw failure;
    } finally {
      setSaving(false);
      endWork();
    }
  };
  return (
    <LoadedPage title={translate('System embedded sensor')} source={storedTypes} save={save} isSaving={isSaving}>
      {(types) => (
        <>
          <UnsavedGuard
            draft={{ isUnsaved: !isSaving && types.some((type, at) => (changedTypes.get(at) ?? type) !== type) }}
            // `save` shows its failures itself.
            save={() => save().catch(() => {})}
          />
          <Section look="card" title={isSingle ? undefined : translate('Д1 - Д5')}>
            {types
              .map((type, at) => changedTypes.get(at) ?? type)
              .map((type, at) => {
                const sensor = inputChoices.find((each) => each.type === type);
                return (
                  <Row
                    key={at}
                    title={`Д${at + 1}`}
                    value={sensor && translate(sensor.name)}
                    onPress={() => void pickType(at, type)}
                    id={`inputs.${at + 1}`}
                  />
                );
              })}
          </Section>
          <article className={styles.page}>
            <section className={styles.devices}>
              <h2>{translate('Поддерживаемые датчики:')}</h2>
              <p>{translate('inputs.devices')}</p>
            </section>
            <h2>{translate('Пошаговая инструкция:')}</h2>
            <ol className={styles.steps}>
              <li>
                <p>{isSingle ? translate('inputs.connectOne') : translate('inputs.connect')}</p>
                <ControllerPicture line={modelLineOfRecord(system)} port="d1" />
              </li>
              <li>
                <p>{translate('inputs.choose')}</p>
              </li>
            </ol>
          </article>
        </>
      )}
    </LoadedPage>
  );
});
