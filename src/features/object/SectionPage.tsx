import { observer } from 'mobx-react-lite';
import { ObjectSettings } from '../../controls/ObjectSettings';
import { visibleGroups } from '../../controls/visibleGroups';
import { currentCatalog } from '../../core/catalog/catalog';
import { type CatalogSection, settingsSections } from '../../core/catalog/settings';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { TitleBar } from '../../ui/frames/TitleBar';
import { BackButton } from '../../ui/navigation/BackButton';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { LoadingSpinner } from '../../ui/states/LoadingSpinner';
import { contentsOf } from './contents';
import { LoadFailure } from './LoadFailure';
import styles from './page.module.css';
import { type ObjectTarget, PageObject } from './pageObject';
import { ShareButton } from './ShareButton';
import { objectPath } from './shareLink';
import { type ObjectTab, objectTabs, tabKey } from './tabs';
import { TelemetryView } from './telemetry/TelemetryView';

/** The current section ids by the ids in older links. */
const currentIds: Readonly<Record<string, string>> = {
  dateTime: 'date-time',
  portsD1D5: 'ports-d1-d5',
  ports18: 'ports',
  mixingDrive: 'mixing-drive',
  standaloneMode: 'standalone-mode',
};

/** A link to this section shows the measurements without the events, which share a tab with them. */
const measurements = 'telemetry';

interface SectionPageProps extends ObjectTarget {
  section: string;
}

/** A section of an object's settings, or one of its tabs, for deep links. */
export default observer(function SectionPage({ section: givenId, ...target }: SectionPageProps) {
  const { objects } = useHub();
  const { debugEnabled } = useApp().settings.current;
  const page = useHolder(() => new PageObject(objects, target));
  const { object } = page;
  const id = Object.hasOwn(currentIds, givenId) ? currentIds[givenId] : givenId;
  const sections = object ? currentCatalog().view(object.type, settingsSections) : [];
  const section = sections.find((known) => known.id === id && !known.isHidden);
  const tab =
    object && !section
      ? objectTabs(object, debugEnabled).find((tab) => tab.id === id || tabKey(object, tab) === id)
      : undefined;
  const path = `${object ? objectPath(object) : `/object/${target.id}`}/section/${id}`;
  const title = section?.caption ?? (id === measurements ? translate('Telemetry') : (tab?.title ?? ''));
  return (
    <PageFrame
      bar={
        <TitleBar
          title={title}
          leading={<BackButton label={object?.name || undefined} />}
          action={<ShareButton path={path} />}
        />
      }
    >
      <SectionContents page={page} section={section} tab={tab} wantedTab={id} />
    </PageFrame>
  );
});

interface SectionContentsProps {
  page: PageObject;
  section?: CatalogSection;
  tab?: ObjectTab;
  wantedTab?: string;
}

const SectionContents = observer(function SectionContents({ page, section, tab, wantedTab }: SectionContentsProps) {
  const { object, failure } = page;
  if (failure) return <LoadFailure page={page} />;
  if (!object || (section && !object.areSettingsLoaded)) return <LoadingSpinner />;
  if (section && visibleGroups(object, section).length > 0)
    return (
      <div className={styles.page}>
        {/* The page's title is the caption already. */}
        <ObjectSettings object={object} section={{ ...section, caption: '' }} />
      </div>
    );
  if (tab && wantedTab === measurements) return <TelemetryView object={object} />;
  const Contents = tab && contentsOf(tab);
  if (Contents)
    return (
      <div className={styles.page}>
        <Contents object={object} tab={tab} wantedTab={wantedTab} />
      </div>
    );
  // The values are in the first circuit, which is still loading.
  if (object.circuits?.firstCircuit?.areSettingsLoaded === false) return <LoadingSpinner />;
  return <EmptyState icon="qci-settings" title={translate('No data')} />;
});
