import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { SheetFrame } from '../../ui/frames/SheetFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import type { Favourites } from './favourites';
import styles from './OldMainPage.module.css';

interface ViewSheetProps {
  favourites: Favourites;
  close: () => void;
}

/** Lets the user choose how the favourites are shown, and start sort mode. */
export default observer(function ViewSheet({ favourites, close }: ViewSheetProps) {
  const { settings } = useApp();
  const viewRow = (lineWidgetsMode: boolean, title: string, icon: string) => (
    <Row
      leading={icon}
      title={translate(title)}
      isSelected={settings.current.lineWidgetsMode === lineWidgetsMode}
      onPress={() => {
        void settings.change({ lineWidgetsMode });
        close();
      }}
      hidesChevron
      id={`board.lines.${lineWidgetsMode}`}
    />
  );
  const startSorting = () => {
    close();
    favourites.startSorting();
  };
  return (
    <SheetFrame title={translate('Widgets view')}>
      <div className={styles.views}>
        <Section look="card">
          {viewRow(true, 'Linear view', 'assets/icons/mainFormList.svg')}
          {viewRow(false, 'Grid view', 'assets/icons/mainFormGrid.svg')}
        </Section>
        {favourites.shownPage === 'all' && (
          <Section look="card">
            <Row
              leading="qci-list-reorder-toggle"
              title={translate('Sort mode')}
              onPress={startSorting}
              hidesChevron
              id="board.sort"
            />
          </Section>
        )}
      </div>
    </SheetFrame>
  );
});
