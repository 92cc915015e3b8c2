import { observer } from 'mobx-react-lite';
import { isControllerOffline } from '../../controls/isControllerOffline';
import { statusColour } from '../../controls/tones';
import { objectStatus } from '../../core/catalog/binding/status';
import type { ProjectTile } from '../../core/projects/projectBoard';
import { useApp } from '../../ui/appContext';
import { elementIcon, elementName } from './element';
import { Mark } from './plan/Mark';

interface ElementMarkProps {
  tile: ProjectTile;
  showsName: boolean;
  isSelected: boolean;
}

/** The mark of an element. Observes only its own object. */
export const ElementMark = observer(function ElementMark({ tile, showsName, isSelected }: ElementMarkProps) {
  const { theme } = useApp();
  const { object, projectId } = tile;
  const status = object ? objectStatus(object) : ({ tone: projectId === undefined ? 'muted' : 'info' } as const);
  return (
    <Mark
      icon={elementIcon(tile)}
      colour={statusColour(status, 'page', theme.isDark)}
      name={elementName(tile)}
      showsName={showsName}
      isSelected={isSelected}
      isStale={!!object && isControllerOffline(object)}
      id={`project.element.${tile.id}`}
    />
  );
});
