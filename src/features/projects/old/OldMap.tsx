import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import MapView from '../../../controls/map/MapView';
import { statusColour } from '../../../controls/tones';
import type { NamedRecord } from '../../../core/lists/tables';
import type { OldProject } from '../../../core/projects/old/oldProject';
import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Mark } from '../plan/Mark';
import shared from '../projects.module.css';
import styles from './old.module.css';
import { ProjectCard } from './OldTile';

interface OldMapProps {
  browser: ProjectBrowser;
  project: OldProject;
  /** The project that the next tap on the map will place there. */
  projectToPlace: NamedRecord | undefined;
  onPlaced: () => void;
  /** Called when the map is shown and can be tapped. */
  onReady: () => void;
  /** Shown if the map isn't available. */
  fallback: ReactNode;
}

/** The map of a project, with links to other projects. */
export const OldMap = observer(function OldMap(props: OldMapProps) {
  const { browser, project, projectToPlace, onPlaced, onReady, fallback } = props;
  const { theme } = useApp();
  const [selectedId, selectId] = useState<number>();
  const { lat = 0, lng = 0, zoom = 1 } = project.plan?.centre ?? {};
  return (
    <div className={styles.map}>
      <MapView
        centre={{ latitude: lat, longitude: lng }}
        zoom={zoom}
        marks={project.projects.map((item) => ({
          id: String(item.id),
          place: { latitude: item.lat, longitude: item.lng },
          view: (
            <div className={shared.mark} onClick={() => selectId(item.id)}>
              <Mark
                icon="qci-projects"
                colour={statusColour({ tone: 'info' }, 'page', theme.isDark)}
                name={item.name}
                showsName
                isSelected={item.id === selectedId}
                id={`project.element.project.${item.id}`}
              />
            </div>
          ),
          card: item.id === selectedId && (
            <ProjectCard
              name={item.name}
              onOpen={() => browser.show(item)}
              onRemove={() => project.removeProject(item.id)}
            />
          ),
        }))}
        onPress={({ latitude, longitude }) => {
          selectId(undefined);
          if (!projectToPlace) return;
          project.addProject(projectToPlace, { lat: latitude, lng: longitude });
          onPlaced();
        }}
        onMoved={onReady}
        fallback={fallback}
      />
      {projectToPlace && (
        <p className={styles.banner} role="status">
          {translate('Where to place project?')}
        </p>
      )}
    </div>
  );
});
