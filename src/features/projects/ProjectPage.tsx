import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { hasMaps } from '../../controls/map/mapStyle';
import { isNotFound } from '../../core/api/errors';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import { type MenuEntry, PopupMenu } from '../../ui/choices/PopupMenu';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useLandscape } from '../../ui/frames/useLandscape';
import { useHolder, useNavigator, usePageAddress } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { useWhenConnected } from '../../ui/useWhenConnected';
import { addElements } from './addElements';
import { editProject } from './editProject';
import { ElementList } from './ElementList';
import { type MapViewport, placeOnMap } from './mapViewport';
import { OpenProject } from './openProject';
import { PlanView } from './plan/planView';
import { usePicture } from './plan/usePicture';
import { projectTypes } from './projectDraft';
import { ProjectMap } from './ProjectMap';
import { ProjectPlan } from './ProjectPlan';
import styles from './projects.module.css';

type PlaceOf = Parameters<typeof addElements>[2];

interface ProjectPageProps {
  id: number;
  /** Called after each attempt to save the project's settings, even if the user has left meanwhile. */
  onEdited?: () => void;
}

/** One project: objects and other projects on a plan or a map. */
export default observer(function ProjectPage({ id, onEdited }: ProjectPageProps) {
  const hub = useHub();
  const navigator = useNavigator();
  const project = useHolder(() => new OpenProject(hub, id, onEdited));
  usePageAddress(`/project/${id}`);
  return <ProjectView project={project} onFull={() => void navigator.push(FullProject, { project })} />;
});

/** The project in full screen, in landscape. */
const FullProject = observer(function FullProject({ project, close }: { project: OpenProject; close: () => void }) {
  useLandscape();
  const back = (
    <Button
      kind="round"
      icon="assets/icons/collapse.svg"
      label={translate('Back')}
      onPress={close}
      id="project.exitFullscreen"
    />
  );
  return <ProjectView project={project} back={back} onOpenOther={close} />;
});

interface ProjectViewProps {
  project: OpenProject;
  back?: ReactNode;
  /** Opens the full screen. Undefined in full screen. */
  onFull?: () => void;
  /** Called before another project opens. */
  onOpenOther?: () => void;
}

const ProjectView = observer(function ProjectView({ project, back, onFull, onOpenOther }: ProjectViewProps) {
  const [planView] = useState(() => new PlanView());
  const [mapViewport, setMapViewport] = useState<MapViewport>();
  const { board } = project;
  const title = board.project?.name ?? '';
  // An element that couldn't be moved has stayed where the user put it.
  useWhenConnected(() => void board.reload());
  const picture = usePicture(board.plan, () => board.refusePlan());
  const isReady = board.project !== undefined && !isNotFound(board.failure);
  const isOnMap = board.project?.type === projectTypes.map;
  // The plan waits for its picture, since places are stored in its pixels.
  const isWaiting = !isReady || (board.hasPicture && !picture && board.picture.state !== 'failed');
  const content = () => {
    if (isWaiting) return <Waiting project={project} />;
    if (isOnMap && hasMaps) return <ProjectMap project={project} onMoved={setMapViewport} onOpenOther={onOpenOther} />;
    if (isOnMap) return <ElementList project={project} />;
    return <ProjectPlan project={project} view={planView} picture={picture} onOpenOther={onOpenOther} />;
  };
  const placeOf = (): PlaceOf | undefined => {
    if (isOnMap) return mapViewport && ((index, count) => placeOnMap(mapViewport, index, count));
    return isWaiting ? undefined : (index, count) => planView.spread(index, count);
  };
  return (
    <PageFrame
      isWide
      bar={
        <>
          <TitleBar
            title={title}
            leading={back}
            action={isReady && <Actions project={project} placeOf={placeOf()} onFull={onFull} />}
            id="project.title"
          />
          <OfflineNote isShown={board.isLost} />
        </>
      }
    >
      {content()}
    </PageFrame>
  );
});

const Waiting = observer(function Waiting({ project: { board } }: { project: OpenProject }) {
  const { access } = useApp();
  return (
    <div className={styles.middle} role="status">
      {board.failure ? (
        <EmptyState
          icon="alert"
          title={access.failureText(board.failure)}
          onRetry={() => void board.refresh()}
          retryId="project.retry"
        />
      ) : (
        <Spinner label={translate('Loading')} />
      )}
    </div>
  );
});

interface ActionsProps {
  project: OpenProject;
  /** Where to place new elements; undefined while neither plan nor map is shown. */
  placeOf: PlaceOf | undefined;
  onFull?: () => void;
}

const Actions = observer(function Actions({ project, placeOf, onFull }: ActionsProps) {
  const services = useServices();
  const { board, onEdited } = project;
  const settings: MenuEntry = {
    id: 'project.settings',
    label: catalogText('controllers.projects.projectSettings'),
    icon: 'qelvo-icon-gear',
    onPress: () => void editProject(services, board, onEdited),
  };
  const fullScreen: MenuEntry = {
    id: 'project.fullscreen',
    label: translate('Full screen'),
    icon: 'assets/icons/fullScreen.svg',
    onPress: () => onFull?.(),
  };
  return (
    <>
      {placeOf && (
        <Button
          kind="round"
          icon="plus"
          label={catalogText('controllers.project.addElement')}
          onPress={() => void addElements(services.navigator, board, placeOf)}
          id="project.add"
        />
      )}
      <PopupMenu
        label={translate('More')}
        button={{ kind: 'round', icon: 'assets/icons/more.svg', label: translate('More'), id: 'project.menu' }}
        groups={[onFull && placeOf ? [settings, fullScreen] : [settings]]}
      />
    </>
  );
});
