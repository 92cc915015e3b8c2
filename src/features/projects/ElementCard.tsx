import { observer } from 'mobx-react-lite';
import type { ProjectTile } from '../../core/projects/projectBoard';
import { catalogText } from '../../core/texts/catalogTexts';
import { Button } from '../../ui/basics/Button';
import { elementName } from './element';
import styles from './projects.module.css';

interface ElementCardProps {
  tile: ProjectTile;
  onOpen: () => void;
  onDelete: () => void;
}

/** The card above the selected element. Its name opens the element. */
export const ElementCard = observer(function ElementCard({ tile, onOpen, onDelete }: ElementCardProps) {
  return (
    <div className={styles.card}>
      <Button kind="text" label={elementName(tile)} onPress={onOpen} id="project.element.open" />
      <Button
        kind="round"
        icon="qelvo-icon-trash-can"
        label={catalogText('global.delete')}
        onPress={onDelete}
        id="project.element.delete"
      />
    </div>
  );
});
