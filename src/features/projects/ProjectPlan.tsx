import { observer } from 'mobx-react-lite';
import { statusColour } from '../../controls/tones';
import { objectStatus } from '../../core/catalog/binding/status';
import { readJsonPath } from '../../core/json/read';
import type { ProjectTile } from '../../core/lists/projectBoard';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { showAlert } from '../../ui/dialogs/showAlert';
import { useNavigator } from '../../ui/navigation/page';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { ElementCard } from './ElementCard';
import { elementIcon, elementName } from './element';
import type { OpenProject } from './openProject';
import { Mark } from './plan/Mark';
import { Plan } from './plan/Plan';
import { plainSize, type PlanView } from './plan/planView';
import { usePicture } from './plan/usePicture';
import { ZoomButtons } from './plan/ZoomButtons';
import styles from './projects.module.css';
import { visitElement } from './visitElement';

interface ProjectPlanProps {
  project: OpenProject;
  view: PlanView;
  /** Before another project opens. */
  onLeadOn?: () => void;
}

/** The plan of a project. A tap selects an element; only then can it be moved. */
export const ProjectPlan = observer(function ProjectPlan({ project, view, onLeadOn }: ProjectPlanProps) {
  const { notices } = useApp();
  const navigator = useNavigator();
  const { board, selected } = project;
  const { settings = null } = board.project?.json ?? {};
  const showsNames = readJsonPath(['names'], settings, 'boolean') ?? true;
  const picture = usePicture(board.plan, () => board.refusePlan());
  const tell = (key: string) => notices.show({ title: catalogText(`controllers.project.${key}`), tone: 'error' });

  const open = (tile: ProjectTile) => {
    if (tile.projectId !== undefined) onLeadOn?.();
    void visitElement(navigator, project, tile);
  };
  const remove = async (tile: ProjectTile) => {
    const answer = await showAlert(navigator, {
      title: catalogText('controllers.project.deleteElement'),
      text: elementName(tile),
      actions: [
        { id: 'project.delete.cancel', label: translate('Cancel') },
        { id: 'project.delete.confirm', label: catalogText('global.delete'), isDestructive: true },
      ],
    });
    if (answer !== 'project.delete.confirm') return;
    project.select(undefined);
    await board.remove([tile.id]).catch(() => tell('deleteElementFail'));
  };
  // The plan opens with its picture: places count in its pixels.
  const isWaiting = board.hasPicture && !picture && board.picture.state !== 'failed';
  return (
    <div className={styles.plan}>
      {!isWaiting && (
        <Plan
          view={view}
          size={picture?.size ?? plainSize}
          picture={picture?.address}
          colour={readJsonPath(['color'], settings, 'text')}
          items={board.tiles.map((tile) => ({
            key: String(tile.id),
            x: tile.x,
            y: tile.y,
            view: <ElementMark tile={tile} showsName={showsNames} isSelected={tile === selected} />,
          }))}
          selected={selected && String(selected.id)}
          onSelect={(key) => project.select(key === undefined ? undefined : Number(key))}
          onMove={(key, place) => void board.move(Number(key), place, () => tell('moveElementFail'))}
          card={
            selected && (
              <ElementCard tile={selected} onOpen={() => open(selected)} onDelete={() => void remove(selected)} />
            )
          }
        />
      )}
      <ZoomButtons view={view} />
      {board.hasPicture && board.picture.state === 'failed' && (
        <div className={styles.note}>
          <ErrorBox text={translate('project.noPicture')} onRetry={() => void board.picture.load()} />
        </div>
      )}
    </div>
  );
});

interface ElementMarkProps {
  tile: ProjectTile;
  showsName: boolean;
  isSelected: boolean;
}

/** Follows its own object. */
const ElementMark = observer(function ElementMark({ tile, showsName, isSelected }: ElementMarkProps) {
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
      id={`project.element.${tile.id}`}
    />
  );
});
