import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { App } from '../../core/app';
import { translate } from '../../core/texts/translate';
import { SettingRow } from '../../controls/SettingRow';
import { AppContext, useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { showActions } from '../../ui/dialogs/showActions';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { tokens } from '../../ui/theme/tokens';
import { Gallery, type Sample } from './gallery';
import styles from './gallery.module.css';
import { answerRequest } from './galleryRequests';
import { Steppers } from './Steppers';
import { Tools } from './Tools';

/** For developers: every sort of control on sample objects, without a cloud. */
export default observer(function GalleryPage() {
  const { platform } = useApp();
  const { objects } = useHub();
  const gallery = useHolder(() => {
    const [, query] = platform.address.first.split('?', 2);
    return new Gallery(objects, new URLSearchParams(query));
  });
  const { chosen, samples, round, width } = gallery;
  const [first] = samples;
  return (
    <OwnTheme gallery={gallery}>
      <PageFrame
        bar={
          <TitleBar
            title="Каталог контролов"
            action={<Button kind="text" label="Тема" onPress={() => gallery.turnTheme()} id="gallery.theme" />}
          />
        }
      >
        {samples.length > 0 && <Tools gallery={gallery} />}
        <p className={styles.subject}>{`Объект: ${chosen.label} · ${chosen.entry.caption}`}</p>
        <div key={round} className={styles.samples} style={{ '--width': `${width}px` }}>
          {samples.map((sample) => (
            <SampleCard key={sample.object.id} sample={sample} />
          ))}
          {first?.entry.control.kind === 'number' && <Steppers object={first.object} control={first.entry.control} />}
        </div>
      </PageFrame>
    </OwnTheme>
  );
});

const SampleCard = observer(function SampleCard({ sample: { title, object, entry } }: { sample: Sample }) {
  const navigator = useNavigator();
  const pickObject = async () => {
    const actions = [{ id: 'circuit', label: 'Контур 2' }];
    const answer = await showActions(navigator, { title: 'Локальный выбор', actions, cancel: translate('Cancel') });
    return answer ? object.relatedObjects.slice(-1) : undefined;
  };
  return (
    <Section look="card" title={title}>
      <SettingRow
        object={object}
        entry={entry}
        pickObject={pickObject}
        request={(path) => answerRequest(path, object.type)}
      />
    </Section>
  );
});

/** The page alone is light or dark and has its text size, whatever the app looks like. */
const OwnTheme = observer(function OwnTheme({ gallery, children }: { gallery: Gallery; children: ReactNode }) {
  const app = useApp();
  const { theme, settings, access } = app;
  const { isDark, textScale } = gallery;
  const { brand } = theme;
  const look = { isDark, brand, accent: settings.current.accent, cabinet: access.cabinet };
  const themed: App = Object.create(app, { theme: { value: { isDark, brand } } });
  return (
    <AppContext value={themed}>
      <div
        className={styles.gallery}
        style={{ ...tokens({ ...look, phoneScale: textScale, textScale: 1 }), colorScheme: isDark ? 'dark' : 'light' }}
      >
        {children}
      </div>
    </AppContext>
  );
});
