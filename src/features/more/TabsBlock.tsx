import { observer } from 'mobx-react-lite';
import { menuText } from '../../controls/settingsForm/menuSections';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import styles from './more.module.css';

const descriptions: Readonly<Record<string, string | undefined>> = {
  cameras: 'Live view from connected cameras.',
  monitoring: 'Tables of device readings.',
  graphs: 'Readings of several objects on one chart.',
  journals: 'Events and notifications.',
};

const tabsWithIcons = ['projects', 'cameras', 'monitoring', 'graphs', 'journals'];

const analyticsIcon = (
  <span className={styles.analytics}>
    <Icon name="qci-analytics" size={23} />
  </span>
);

/** Opens the tabs that the user can hide from the tab bar. */
export const TabsBlock = observer(function TabsBlock({ openTab }: { openTab: (key: string) => void }) {
  const { tabs } = useApp().catalogs.current.menu;
  const optionalTabs = tabs.filter(({ isHidden, when }) => !isHidden && when.some((word) => word.startsWith('!hide-')));
  return (
    <Section look="card">
      {optionalTabs.map(({ key, label, icon }) => (
        <Row
          key={key}
          title={menuText(label)}
          description={descriptions[key] && translate(descriptions[key])}
          leading={
            key === 'analytics' ? (
              analyticsIcon
            ) : (
              <Icon name={tabsWithIcons.includes(key) ? `assets/icons/settings_${key}.svg` : icon} size={30} />
            )
          }
          onPress={() => openTab(key)}
          id={`settings.tab.${key}`}
        />
      ))}
    </Section>
  );
});
