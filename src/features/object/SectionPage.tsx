import { observer } from 'mobx-react-lite';
import { ObjectSettings } from '../../controls/ObjectSettings';
import { visibleGroups } from '../../controls/visibleGroups';
import { currentCatalog } from '../../core/catalog/catalog';
import { settingsSections } from '../../core/catalog/settings';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import { contentsOf } from './contents';
import { LoadFailure } from './LoadFailure';
import styles from './page.module.css';
import { PageObject, type ObjectTarget } from './pageObject';
import { ShareButton } from './ShareButton';
import { objectPath } from './shareLink';
import { objectTabs, tabKey } from './tabs';

/** The current section ids by the ids in older links. */
const currentIds: Readonly<Record<string, string>> = {
  dateTime: 'date-time',
  portsD1D5: 'ports-d1-d5',
  ports18: 'ports',
  mixingDrive: 'mixing-drive',
  standaloneMode: 'standalone-mode',
};

interface SectionPageProps extends ObjectTarget {
  section: string;
}

/** A section of an object's settings, or one of its tabs, for deep links. */
export default observer(function SectionPage({ section: givenId, ...target }: SectionPageProps) {
  const { objects } = useHub();
  const { debugEnabled } = useApp().settings.current;
  const page = useHolder(() => new PageObject(objects, target));
  const { object, failure } = page;
  const id = Object.hasOwn(currentIds, givenId) ? currentIds[givenId] : givenId;
  const sections = object ? currentCatalog().view(object.type, settingsSections) : [];
  const section = sections.find((known) => known.id === id && !known.isHidden);
  const tab =
    object && !section
      ? objectTabs(object, debugEnabled).find((tab) => tab.id === id || tabKey(object, tab) === id)
      : undefined;
  const Contents = tab && contentsOf(tab);
  const path = `${object ? objectPath(object) : `/object/${target.id}`}/section/${id}`;
  return (
    <PageFrame bar={<TitleBar title={section?.caption ?? tab?.title ?? ''} action={<ShareButton path={path} />} />}>
      {failure ? (
        <LoadFailure page={page} />
      ) : !object || (section && !object.areSettingsLoaded) ? (
        <Skeleton kind="settings" />
      ) : section && visibleGroups(object, section).length > 0 ? (
        // The page's title is the caption already.
        <div className={styles.page}>
          <ObjectSettings object={object} section={{ ...section, caption: '' }} />
        </div>
      ) : Contents ? (
        <div className={styles.page}>
          <Contents object={object} tab={tab} wantedTab={id} />
        </div>
      ) : object.circuits?.first?.areSettingsLoaded === false ? (
        // The values are in the first circuit, which is still loading.
        <Skeleton kind="settings" />
      ) : (
        <EmptyState icon="qci-settings" title={translate('No data')} />
      )}
    </PageFrame>
  );
});
