import { observer } from 'mobx-react-lite';
import { showRecord } from '../../../controls/old/showRecord';
import { isKind, objectIcon } from '../../../core/model/old/kinds';
import { stateTextColour } from '../../../core/model/old/stateColours';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { outputState, switchOutput } from '../../../core/objects/old/outputs';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { Icon } from '../../../ui/icons/Icon';
import { useNavigator } from '../../../ui/navigation/page';
import { Mark } from '../plan/Mark';
import shared from '../projects.module.css';
import styles from './old.module.css';

interface ObjectTileProps {
  holder: ObjectHolder;
  showsName: boolean;
  isSelected: boolean;
}

/** An object on a plan, in the colour of its state. */
export const ObjectTile = observer(function ObjectTile({ holder, showsName, isSelected }: ObjectTileProps) {
  const { theme } = useApp();
  const { record } = holder;
  return (
    <Mark
      icon={objectIcon(record) ?? 'qci-cube'}
      colour={stateTextColour(record, theme.isDark)}
      name={record.name}
      showsName={showsName}
      isSelected={isSelected}
      id={`project.element.object.${record.id}`}
    />
  );
});

interface ProjectTileProps {
  name: string;
  isSelected: boolean;
  id: string;
}

/** Another project on the plan: a box that scales with the plan. */
export function ProjectTile({ name, isSelected, id }: ProjectTileProps) {
  return (
    <>
      <button type="button" className={styles.box} aria-pressed={isSelected} data-testid={id}>
        <span>{name}</span>
      </button>
      {isSelected && (
        <span className={styles.corner} data-resizes data-testid="project.element.corner">
          <Icon name="assets/icons/projects_resize.svg" size={18} />
        </span>
      )}
    </>
  );
}

/** The card of the selected object, with its actions. The name opens the object. */
export const ObjectCard = observer(function ObjectCard(props: { holder: ObjectHolder; onRemove: () => void }) {
  const { holder, onRemove } = props;
  const { notices } = useApp();
  const navigator = useNavigator();
  const { record } = holder;
  const isOn = outputState(record) === 'on';
  return (
    <div className={shared.card}>
      <Button
        kind="text"
        label={record.name}
        onPress={() => void showRecord(navigator, record)}
        id="project.element.open"
      />
      {isKind(record, 'actuator') && (
        <Button
          kind="round"
          icon="qelvo-icon-power-off"
          label={translate(isOn ? 'Turn off' : 'Turn on')}
          isSelected={isOn}
          onPress={() => switchOutput(holder, !isOn, notices)}
          id="project.element.power"
        />
      )}
      <RemoveButton onRemove={onRemove} />
    </div>
  );
});

interface ProjectCardProps {
  name: string;
  onOpen: () => void;
  onRemove: () => void;
}

export function ProjectCard({ name, onOpen, onRemove }: ProjectCardProps) {
  return (
    <div className={shared.card}>
      <Button kind="text" label={name} onPress={onOpen} id="project.element.open" />
      <RemoveButton onRemove={onRemove} />
    </div>
  );
}

const RemoveButton = ({ onRemove }: { onRemove: () => void }) => (
  <Button
    kind="round"
    icon="qelvo-icon-trash-can"
    label={translate('Remove')}
    onPress={onRemove}
    id="project.element.delete"
  />
);
