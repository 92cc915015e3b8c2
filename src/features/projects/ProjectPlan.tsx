import { observer } from 'mobx-react-lite';
import { readJsonPath } from '../../core/json/read';
import { translate } from '../../core/texts/translate';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { ElementMark } from './ElementMark';
import type { OpenProject } from './openProject';
import { Plan } from './plan/Plan';
import { defaultSize, type PlanView } from './plan/planView';
import type { Picture } from './plan/usePicture';
import { ZoomButtons } from './plan/ZoomButtons';
import styles from './projects.module.css';
import { useElements } from './useElements';

interface ProjectPlanProps {
  project: OpenProject;
  view: PlanView;
  picture: Picture | undefined;
  /** Called before another project opens. */
  onOpenOther?: () => void;
}

/** The plan of a project. A tap selects an element; only the selected one can be moved. */
export const ProjectPlan = observer(function ProjectPlan({ project, view, picture, onOpenOther }: ProjectPlanProps) {
  const { board, selectedTile, showsNames } = project;
  const { move, card } = useElements(project, onOpenOther);
  return (
    <div className={styles.plan}>
      {board.hasPicture && board.picture.state === 'failed' && (
        <div className={styles.note}>
          <ErrorBox text={translate('project.noPicture')} onRetry={() => void board.loadPicture()} />
        </div>
      )}
      <Plan
        view={view}
        size={picture?.size ?? defaultSize}
        picture={picture?.address}
        colour={readJsonPath(['settings', 'color'], board.project?.json, 'text')}
        items={board.tiles.map((tile) => ({
          key: String(tile.id),
          x: tile.x,
          y: tile.y,
          view: <ElementMark tile={tile} showsName={showsNames} isSelected={tile === selectedTile} />,
        }))}
        selectedKey={selectedTile && String(selectedTile.id)}
        onSelect={(key) => project.select(key === undefined ? undefined : Number(key))}
        onMove={(key, place) => move(Number(key), place)}
        card={card}
      />
      <ZoomButtons view={view} />
    </div>
  );
});
