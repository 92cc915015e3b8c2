import { observer } from 'mobx-react-lite';
import MapView from '../../controls/map/MapView';
import { readJsonPath } from '../../core/json/read';
import type { Position } from '../../ui/fields/position';
import { ElementList } from './ElementList';
import { ElementMark } from './ElementMark';
import { centreOf, type MapViewport, placesOnMap, zoomToShow } from './mapViewport';
import type { OpenProject } from './openProject';
import styles from './projects.module.css';
import { useElements } from './useElements';

interface ProjectMapProps {
  project: OpenProject;
  /** Called with the map's visible part after each move. */
  onMoved: (viewport: MapViewport) => void;
  /** Called before another project opens. */
  onOpenOther?: () => void;
}

/** The map of a project. A tap selects an element; only the selected one can be moved. */
export const ProjectMap = observer(function ProjectMap({ project, onMoved, onOpenOther }: ProjectMapProps) {
  const { board, selectedTile, showsNames } = project;
  const { move, card } = useElements(project, onOpenOther);
  const centre = centreOf(board.project?.json);
  const places = placesOnMap(board.tiles, centre);
  const moveTo = (id: number) => (place: Position) => move(id, { x: place.longitude, y: place.latitude });
  return (
    <div className={styles.plan}>
      <MapView
        centre={centre}
        zoom={centre && zoomToShow(centre, places)}
        contrast={readJsonPath(['settings', 'contrast'], board.project?.json, 'integer')}
        marks={board.tiles.map((tile, index) => ({
          id: String(tile.id),
          place: places[index]!,
          view: (
            <div className={styles.mark} onClick={() => project.select(tile.id)}>
              <ElementMark tile={tile} showsName={showsNames} isSelected={tile === selectedTile} />
            </div>
          ),
          card: tile === selectedTile && card,
          onMove: tile === selectedTile ? moveTo(tile.id) : undefined,
        }))}
        onPress={() => project.select(undefined)}
        onMoved={(centre, zoom) => onMoved({ centre, zoom })}
        fallback={<ElementList project={project} />}
      />
    </div>
  );
});
