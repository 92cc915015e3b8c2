import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useState } from 'react';
import type { FormSection } from '../../controls/settingsForm/form';
import { menuSections, menuText } from '../../controls/settingsForm/menuSections';
import { SettingsForm } from '../../controls/settingsForm/SettingsForm';
import { showFailure } from '../../controls/showFailure';
import type { MenuSection, MenuTab } from '../../core/catalog/menu';
import type { Json } from '../../core/json/json';
import { menuCondition } from '../../core/menuCondition';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { LargeTitle } from '../../ui/frames/LargeTitle';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { AccountHeader } from './AccountHeader';
import { contactAction } from './contacts';
import { HiddenMenu } from './hiddenMenu';
import { itemHandlers } from './itemHandlers';
import { MigrationResultsRow } from './MigrationResultsRow';
import styles from './more.module.css';
import { sectionsOf } from './sectionsOf';
import { TabsBlock } from './TabsBlock';

interface SettingsPageProps {
  /** The catalog's tab to show; "More" by default. */
  menu?: MenuTab;
  /** The key of a section, to show that one only. */
  section?: string;
  openTab?: (key: string) => void;
}

const banners = { 'profile-card': () => <AccountHeader /> };

/** The settings of the account and of the app, as the catalog lists them. */
export default observer(function SettingsPage({ menu, section, openTab }: SettingsPageProps) {
  const services = useServices();
  const { app, hub } = services;
  const { catalogs, theme } = app;
  const { userSettings } = hub;
  const tab = menu ?? catalogs.current.menu.tabs.find(({ key }) => key === 'more');
  const [hiddenMenu] = useState(() => new HiddenMenu(10));
  useLayoutEffect(() => userSettings.setDefaults(defaultsIn(tab)), [userSettings, tab]);
  // Runs each time that the tab is shown.
  useEffect(() => {
    if (userSettings.state !== 'loading') void userSettings.load();
    if (catalogs.pointerAddress) void catalogs.check(catalogs.pointerAddress);
  }, [catalogs, userSettings]);

  const isMet = (word: string) => (word === 'hidden-menu' ? hiddenMenu.isOpen : menuCondition(app, word));
  const formSections = (sections: readonly MenuSection[]) =>
    menuSections(sections, itemHandlers(services, hiddenMenu), isMet, {
      isLight: !theme.isDark,
      banners,
      contact: (action, target) => contactAction(app, action, target),
    });
  return section === undefined ? (
    <AllSections tab={tab} formSections={formSections} openTab={openTab} />
  ) : (
    <OneSection section={sectionsOf(tab).find(({ key }) => key === section)} formSections={formSections} />
  );
});

interface OneSectionProps {
  section: MenuSection | undefined;
  /** Returns the sections whose conditions hold, as the form shows them. */
  formSections: (sections: readonly MenuSection[]) => FormSection[];
}

const OneSection = observer(function OneSection({ section, formSections }: OneSectionProps) {
  const { userSettings } = useHub();
  return (
    <PageFrame bar={<TitleBar title={menuText(section?.caption ?? 'Settings')} />}>
      <SettingsForm
        document={userSettings}
        sections={() =>
          formSections(section ? [section] : []).map((shown) => ({ ...shown, caption: undefined, isCollapsed: false }))
        }
      />
    </PageFrame>
  );
});

interface AllSectionsProps extends Pick<OneSectionProps, 'formSections'> {
  tab: MenuTab | undefined;
  openTab?: (key: string) => void;
}

const AllSections = observer(function AllSections({ tab, formSections, openTab }: AllSectionsProps) {
  const { notices } = useApp();
  const { userSettings } = useHub();
  const refresh = async () => {
    await userSettings.load();
    if (userSettings.state === 'failed') showFailure(notices, userSettings.error, translate('Refresh'));
  };
  const { header, sections = [], title = 'Settings' } = tab ?? {};
  return (
    <PageFrame>
      <PullToRefresh onRefresh={refresh}>
        <LargeTitle title={translate('Settings')} />
        <div className={styles.page}>
          {header && <SettingsForm document={userSettings} sections={() => formSections([header])} />}
          <MigrationResultsRow />
          {openTab && <TabsBlock openTab={openTab} />}
          <SettingsForm document={userSettings} sections={() => formSections(sections)} header={menuText(title)} />
        </div>
      </PullToRefresh>
    </PageFrame>
  );
});

/** The default values, by path, for settings that the account hasn't stored yet. */
function defaultsIn(tab: MenuTab | undefined): ReadonlyMap<string, Json> {
  const defaults = new Map<string, Json>();
  for (const { path, local, defaultValue } of sectionsOf(tab).flatMap((section) => section.items))
    if (path !== undefined && local === undefined && defaultValue !== undefined) defaults.set(path, defaultValue);
  return defaults;
}
