import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { currentCatalog } from '../../core/catalog/catalog';
import { typeName } from '../../core/catalog/typeFacts';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Chips } from '../../ui/choices/Chips';
import { PopupMenu } from '../../ui/choices/PopupMenu';
import { showAlert } from '../../ui/dialogs/showAlert';
import { useNavigator } from '../../ui/navigation/page';
import styles from './TabBar.module.css';
import { defaultTab, firstTab, isSameTab, type ObjectTab, objectTabs, tabKey } from './tabs';

interface TabBarProps {
  object: CloudObject;
  selected: ObjectTab;
  onSelect: (tab: ObjectTab) => void;
}

/** The tabs of an object's page, and a menu for the tab that its type opens with. */
export const TabBar = observer(function TabBar({ object, selected, onSelect }: TabBarProps) {
  const tabs = objectTabs(object, useApp().settings.current.debugEnabled);
  const bar = useRef<HTMLElement>(null);
  const [isRaised, raise] = useState(false);
  const choose = (tab: ObjectTab) => {
    onSelect(tab);
    // Scrolls up if the tab's contents would begin low on the screen.
    if (bar.current!.getBoundingClientRect().bottom < 0.6 * innerHeight) return;
    flushSync(() => raise(true));
    bar.current!.scrollIntoView({ behavior: 'smooth' });
  };
  const chips = tabs.map((tab) => ({
    id: `object.tab.${nameOf(tab, tabs)}`,
    label: tab.title,
    icon: tab.icon,
    isSelected: isSameTab(tab, selected),
    onPress: () => choose(tab),
  }));
  return (
    <nav ref={bar} className={styles.bar} data-raised={isRaised || undefined}>
      <Chips chips={chips}>
        <FirstTabMenu object={object} tabs={tabs} />
      </Chips>
    </nav>
  );
});

/** A unique name, although the catalog can give two tabs the same id. */
function nameOf({ id, source }: ObjectTab, tabs: readonly ObjectTab[]): string {
  const firstWithId = tabs.find((tab) => tab.id === id);
  return firstWithId?.source === source ? id : `${id}.${source ?? 'app'}`;
}

interface FirstTabMenuProps {
  object: CloudObject;
  tabs: readonly ObjectTab[];
}

const FirstTabMenu = observer(function FirstTabMenu({ object, tabs }: FirstTabMenuProps) {
  const { userSettings } = useHub();
  const navigator = useNavigator();
  const { type } = object;
  const selectedTab = firstTab(object, userSettings, useApp().settings.current.debugEnabled);

  const choose = async (tab: ObjectTab) => {
    const isDefault = isSameTab(tab, defaultTab(object));
    try {
      await userSettings.chooseFirstTab(type, isDefault ? undefined : tabKey(object, tab));
    } catch {
      const actions = [{ id: 'close', label: translate('Close') }];
      void showAlert(navigator, { text: translate('Could not save first tab'), actions });
    }
  };
  const entries = tabs.map((tab) => ({
    id: `object.firstTab.${nameOf(tab, tabs)}`,
    label: tab.title,
    icon: tab.icon,
    isSelected: isSameTab(tab, selectedTab),
    onPress: () => void choose(tab),
  }));
  const label = translate('Open first');
  const isLoading = userSettings.isEmpty && userSettings.state === 'loading';
  return (
    <PopupMenu
      button={{
        kind: 'round',
        icon: 'qelvo-icon-bookmark',
        label,
        isBusy: isLoading || userSettings.isFirstTabBusy,
        className: styles.menu,
        id: 'object.firstTab.menu',
      }}
      label={label}
      groups={[entries]}
      look="tinted"
      above={
        <p className={styles.scope}>
          {translate('Open first for type', currentCatalog().view(type, typeName) || object.name)}
        </p>
      }
    />
  );
});
