import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { hasMaps } from '../../../controls/map/mapStyle';
import type { NamedRecord } from '../../../core/lists/tables';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import {
  onMap,
  onPicture,
  type OldPlace,
  type OldPlan,
  type OldPlanObject,
  type PlacedProject,
} from '../../../core/projects/old/oldPlan';
import type { OldProject } from '../../../core/projects/old/oldProject';
import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { Spinner } from '../../../ui/basics/Spinner';
import { useLandscape } from '../../../ui/frames/useLandscape';
import { useBack, useNavigator, usePage } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { EmptyState } from '../../../ui/states/EmptyState';
import { ErrorBox } from '../../../ui/states/ErrorBox';
import { Plan, type PlanItem } from '../plan/Plan';
import { markHeight, PlanView, type Size } from '../plan/planView';
import { usePicture } from '../plan/usePicture';
import { ZoomButtons } from '../plan/ZoomButtons';
import { BoardMenu } from './BoardMenu';
import styles from './old.module.css';
import { OldMap } from './OldMap';
import { ObjectCard, ObjectTile, ProjectCard, ProjectTile } from './OldTile';
import { pictureAddress } from './pictureAddress';

/** A plan without a picture has the shape of a phone's screen. */
const gridSize: Size = { width: 600, height: 1080 };

interface OldBoardProps {
  browser: ProjectBrowser;
  project: OldProject;
  isShown: boolean;
  /** Closes the full screen. Undefined outside the full screen. */
  onExitFull?: () => void;
}

/** One project of the old cabinet, with everything on it. */
export const OldBoard = observer(function OldBoard({ browser, project, isShown, onExitFull }: OldBoardProps) {
  const navigator = useNavigator();
  useEffect(() => (isShown ? project.follow() : undefined), [project, isShown]);
  useBack(onExitFull ?? (() => browser.show()));
  const { plan, isGone } = project;
  useEffect(() => {
    if (isGone) browser.show();
  }, [isGone, browser]);
  const [isMapReady, setMapReady] = useState(false);
  const [projectToPlace, setProjectToPlace] = useState<NamedRecord>();
  const showFullScreen = () => void navigator.push(FullBoard, { browser });
  const content = () => {
    if (!plan) return <Waiting project={project} />;
    if (plan.type !== onMap)
      return (
        <BoardPlan
          browser={browser}
          project={project}
          plan={plan}
          isFull={!!onExitFull}
          onToggleFull={onExitFull ?? showFullScreen}
        />
      );
    const projectList = <ProjectsOnMap browser={browser} project={project} />;
    if (!hasMaps) return projectList;
    return (
      <OldMap
        browser={browser}
        project={project}
        projectToPlace={projectToPlace}
        onPlaced={() => setProjectToPlace(undefined)}
        onReady={() => setMapReady(true)}
        fallback={projectList}
      />
    );
  };
  return (
    <div className={styles.board}>
      {content()}
      <div className={styles.top}>
        <h2 className={styles.name} data-testid="project.title">
          {project.name}
        </h2>
        {plan && <BoardMenu browser={browser} project={project} onPlace={isMapReady ? setProjectToPlace : undefined} />}
      </div>
    </div>
  );
});

/** The open project in full screen, in landscape. */
const FullBoard = observer(function FullBoard({ browser, close }: { browser: ProjectBrowser; close: () => void }) {
  useLandscape();
  const { isTop } = usePage();
  const { openProject } = browser;
  // Only a picture and a grid have a button that leaves the full screen.
  const isOver = !openProject || openProject.plan?.type === onMap;
  useEffect(() => {
    if (isOver) close();
  }, [isOver, close]);
  return (
    <PageFrame isWide>
      {openProject && (
        <OldBoard key={openProject.id} browser={browser} project={openProject} isShown={isTop} onExitFull={close} />
      )}
    </PageFrame>
  );
});

const Waiting = observer(function Waiting({ project }: { project: OldProject }) {
  const { access } = useApp();
  return (
    <div className={styles.middle} role="status">
      {project.failure ? (
        <EmptyState
          icon="alert"
          title={access.failureText(project.failure)}
          onRetry={() => void project.load()}
          retryId="project.retry"
        />
      ) : (
        <Spinner label={translate('Loading')} />
      )}
    </div>
  );
});

interface ContentProps {
  browser: ProjectBrowser;
  project: OldProject;
}

/** Lists the projects on a map that can't be shown. */
const ProjectsOnMap = observer(function ProjectsOnMap({ browser, project: { projects } }: ContentProps) {
  return (
    <div className={styles.places}>
      <Section look="card">
        {projects.map((item) => (
          <Row
            key={item.id}
            leading="qci-projects"
            title={item.name}
            onPress={() => browser.show(item)}
            id={`project.place.${item.id}`}
          />
        ))}
      </Section>
    </div>
  );
});

/** Loads the picture of a plan, if it has one. After a failure, the user can try again. */
function usePlanPicture({ type, picture: storedPicture }: OldPlan) {
  const [attempt, setAttempt] = useState(0);
  const [failedSource, setFailedSource] = useState<string>();
  const { access } = useApp();
  const { src } = storedPicture;
  const source = type === onPicture && src ? `${pictureAddress(access.address, src)}#${attempt}` : undefined;
  const picture = usePicture(source, () => setFailedSource(source));
  const hasFailed = source !== undefined && source === failedSource;
  const isLoading = source !== undefined && !picture && !hasFailed;
  return { picture, isLoading, hasFailed, retry: () => setAttempt(attempt + 1) };
}

/** Converts places and sizes between the plan's units and percents of the plan, which the cloud stores. */
const unitsOf = (plan: Size) => ({
  placeInPlan: ({ x, y }: OldPlace): OldPlace => ({ x: (x * plan.width) / 100, y: (y * plan.height) / 100 }),
  placeInPercent: ({ x, y }: OldPlace): OldPlace => ({ x: (100 * x) / plan.width, y: (100 * y) / plan.height }),
  sizeInPlan: ({ width, height }: Size): Size => ({
    width: (width * plan.width) / 100,
    height: (height * plan.height) / 100,
  }),
  sizeInPercent: ({ width, height }: Size): Size => ({
    width: (100 * width) / plan.width,
    height: (100 * height) / plan.height,
  }),
});

/** An item of the plan, with the actions that the user has once it is selected. */
interface BoardItem extends PlanItem {
  card: ReactNode;
  move: (place: OldPlace) => void;
  resize?: (size: Size) => void;
}

interface BoardPlanProps extends ContentProps {
  plan: OldPlan;
  isFull: boolean;
  onToggleFull: () => void;
}

const BoardPlan = observer(function BoardPlan(props: BoardPlanProps) {
  const { browser, project, plan, isFull, onToggleFull } = props;
  const [view] = useState(() => new PlanView(markHeight, plan.type === onPicture && !isFull ? 'height' : 'width'));
  const [selectedKey, selectKey] = useState<string>();
  const { picture, isLoading, hasFailed, retry } = usePlanPicture(plan);
  // The plan waits for its picture, which determines its proportions.
  if (isLoading) return <Waiting project={project} />;

  const size = picture?.size ?? gridSize;
  const { placeInPlan, placeInPercent, sizeInPlan, sizeInPercent } = unitsOf(size);
  const projectItem = (item: PlacedProject): BoardItem => {
    const key = `project.${item.id}`;
    const id = `project.element.project.${item.id}`;
    return {
      key,
      ...placeInPlan(item),
      size: sizeInPlan(item),
      view: <ProjectTile name={item.name} isSelected={key === selectedKey} id={id} />,
      card: (
        <ProjectCard
          name={item.name}
          onOpen={() => browser.show(item)}
          onRemove={() => project.removeProject(item.id)}
        />
      ),
      move: (place) => project.moveProject(item.id, placeInPercent(place)),
      resize: (newSize) => project.moveProject(item.id, sizeInPercent(newSize)),
    };
  };
  const objectItem = (item: OldPlanObject, holder: ObjectHolder): BoardItem => {
    const key = `object.${item.id}`;
    return {
      key,
      ...placeInPlan(item),
      // In the old cabinet an icon stands above its place.
      rise: markHeight,
      view: <ObjectTile holder={holder} showsName={plan.showsNames} isSelected={key === selectedKey} />,
      card: <ObjectCard holder={holder} onRemove={() => project.removeObject(item.id)} />,
      move: (place) => project.moveObject(item.id, placeInPercent(place)),
    };
  };
  const items = [
    ...project.projects.map(projectItem),
    ...project.objects.flatMap((item) => (item.holder ? objectItem(item, item.holder) : [])),
  ];
  const selectedItem = items.find(({ key }) => key === selectedKey);
  return (
    <>
      {hasFailed && (
        <div className={styles.note}>
          <ErrorBox text={translate('project.noPicture')} onRetry={retry} />
        </div>
      )}
      <Plan
        view={view}
        size={size}
        picture={picture?.address}
        items={items}
        selectedKey={selectedItem?.key}
        onSelect={selectKey}
        onMove={(_key, place) => selectedItem?.move(place)}
        onResize={(_key, newSize) => selectedItem?.resize?.(newSize)}
        card={selectedItem?.card}
      />
      <div className={styles.zoom}>
        <ZoomButtons view={view}>
          <Button
            kind="round"
            icon={isFull ? 'assets/icons/collapse.svg' : 'assets/icons/fullScreen.svg'}
            label={translate(isFull ? 'Exit full screen' : 'Full screen')}
            onPress={onToggleFull}
            id="project.fullscreen"
          />
        </ZoomButtons>
      </div>
    </>
  );
});
