import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { photoSettings } from '../../../core/model/old/choices';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { hasText, translate } from '../../../core/texts/translate';
import { lazy } from '../../../ui/navigation/lazy';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { photoNames } from '../camera/photoFiles';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { NamedRow } from '../parts/NamedRow';
import { ObjectHead } from '../parts/ObjectHead';

const PhotosPage = lazy(() => import('../camera/PhotosPage'));

/** A camera that takes photos on command and sends them to the cloud. */
export default observer(function Camera({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const shoot = async () => {
    if (await holder.change({}, 'photo_from_3x_camera', {}))
      app.notices.show({ title: translate('Command sended'), tone: 'success' });
  };
  return (
    <>
      <ObjectHead holder={holder} />
      <Section look="card">
        <Row
          title={translate('Make a photo')}
          isAction
          leading="qci-photo-camera"
          onPress={shoot}
          hidesChevron
          needsConnection
          id="camera.shoot"
        />
        <Row
          title={translate('Photos')}
          value={photoNames(holder).length}
          onPress={() => void navigator.push(PhotosPage, { holder })}
          id="camera.photos"
        />
      </Section>
      <General holder={holder} />
      <Section title={translate('Settings')} look="card">
        {photoSettings.map(({ key, title, choices }) => (
          <NamedRow
            key={key}
            title={translate(title)}
            bound={bindDevice(holder, {
              at: `config.${key}`,
              type: 'integer',
              command: 'send_parameters_to_3x_camera',
              missing: 0,
            })}
            names={choices.map((text) => (hasText(text) ? translate(text) : text))}
            needsConnection
            id={`camera.${key}`}
          />
        ))}
      </Section>
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
