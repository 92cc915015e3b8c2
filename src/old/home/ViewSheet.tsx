import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { ChoiceList } from '../../ui/choices/ChoiceList';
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
  const setLineView = (lineWidgetsMode: boolean) => {
    void settings.change({ lineWidgetsMode });
    close();
  };
  const startSorting = () => {
    close();
    favourites.startSorting();
  };
  return (
    <SheetFrame title={translate('Widgets view')} onCancel={close}>
      <div className={styles.views}>
        <Section look="card">
          <ChoiceList
            label={translate('Widgets view')}
            options={[
              { value: true, label: translate('Linear view'), icon: 'assets/icons/mainFormList.svg' },
              { value: false, label: translate('Grid view'), icon: 'assets/icons/mainFormGrid.svg' },
            ]}
            value={settings.current.lineWidgetsMode}
            onChoose={setLineView}
            id="board.lines"
          />
        </Section>
        {favourites.shownPage === 'all' && favourites.items.length > 0 && (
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
