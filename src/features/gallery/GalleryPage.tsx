import { observer } from 'mobx-react-lite';
import { ActionRow } from '../../controls/service/ActionRow';
import { sendService } from '../../controls/service/sendService';
import { SettingRow } from '../../controls/SettingRow';
import { showFailure } from '../../controls/showFailure';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { showActions } from '../../ui/dialogs/showActions';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { actionLooks, Gallery, type Sample } from './gallery';
import styles from './gallery.module.css';
import { answerRequest } from './galleryRequests';
import { BackupSample, MenuSamples } from './OtherSamples';
import { OwnLook } from './OwnLook';
import { Steppers } from './Steppers';
import { Tools } from './Tools';

/** For developers: every kind of control, on sample objects without a cloud. */
export default observer(function GalleryPage() {
  const { platform } = useApp();
  const { objects } = useHub();
  const gallery = useHolder(
    () => new Gallery(objects, new URLSearchParams(platform.address.initialAddress.split('?', 2)[1])),
  );
  const { selectedEntry, samples, samplesKey, width, isDark, textScale } = gallery;
  const [firstSample] = samples;
  return (
    <OwnLook isDark={isDark} textScale={textScale}>
      <PageFrame
        bar={
          <TitleBar
            title="Каталог контролов"
            action={<Button kind="text" label="Тема" onPress={() => gallery.toggleTheme()} id="gallery.theme" />}
          />
        }
      >
        {samples.length > 0 && <Tools gallery={gallery} />}
        <p className={styles.subject}>{`Объект: ${selectedEntry.label} · ${selectedEntry.entry.caption}`}</p>
        <div key={samplesKey} className={styles.samples} data-sideways style={{ '--width': `${width}px` }}>
          {samples.map((sample) => (
            <SampleCard key={sample.object.id} sample={sample} />
          ))}
          <BackupSample state={gallery.state} />
          {firstSample?.entry.control.kind === 'number' && (
            <Steppers object={firstSample.object} control={firstSample.entry.control} />
          )}
          <MenuSamples />
        </div>
      </PageFrame>
    </OwnLook>
  );
});

const SampleCard = observer(function SampleCard({ sample: { title, object, entry, action } }: { sample: Sample }) {
  const navigator = useNavigator();
  const { notices } = useApp();
  const pickObject = async () => {
    const actions = [{ id: 'circuit', label: 'Контур 2' }];
    const pickedId = await showActions(navigator, {
      title: 'Локальный выбор',
      actions,
      cancelLabel: translate('Cancel'),
    });
    return pickedId ? object.relatedObjects.slice(-1) : undefined;
  };
  return (
    <Section look="card" title={title}>
      {action ? (
        actionLooks(action).map((look, at) => (
          <ActionRow
            key={at}
            object={object}
            action={look}
            onRun={() => void sendService(object, action).catch((failure: unknown) => showFailure(notices, failure))}
          />
        ))
      ) : (
        <SettingRow
          object={object}
          entry={entry}
          pickObject={pickObject}
          request={(path) => answerRequest(path, object.type)}
        />
      )}
    </Section>
  );
});
