import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { hasMaps } from '../../../controls/map/mapStyle';
import type { NamedRecord } from '../../../core/lists/tables';
import { onMap, onPicture, type OldPlace } from '../../../core/projects/oldPlan';
import type { OldProject } from '../../../core/projects/oldProject';
import type { ProjectBrowser } from '../../../core/projects/projectBrowser';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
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
  const [hasMap, setHasMap] = useState(false);
  const [placing, setPlacing] = useState<NamedRecord>();
  const full = () => void navigator.push(FullBoard, { browser });
  return (
    <div className={styles.board}>
      {!plan && <Waiting project={project} />}
      {plan?.type === onMap && hasMaps && (
        <OldMap
          browser={browser}
          project={project}
          placing={placing}
          onPlaced={() => setPlacing(undefined)}
          onReady={() => setHasMap(true)}
          fallback={<ProjectsOnMap browser={browser} project={project} />}
        />
      )}
      {plan?.type === onMap && !hasMaps && <ProjectsOnMap browser={browser} project={project} />}
      {plan && plan.type !== onMap && <BoardPlan browser={browser} project={project} />}
      <div className={styles.top}>
        <h2 className={styles.name} data-testid="project.title">
          {project.name}
        </h2>
        {plan && (
          <BoardMenu
            browser={browser}
            project={project}
            onFull={onExitFull ? undefined : full}
            onExitFull={onExitFull}
            onPlace={hasMap ? setPlacing : undefined}
          />
        )}
      </div>
    </div>
  );
});

/** The open project in full screen, in landscape. */
const FullBoard = observer(function FullBoard({ browser, close }: { browser: ProjectBrowser; close: () => void }) {
  useLandscape();
  const { isTop } = usePage();
  const { open } = browser;
  useEffect(() => {
    if (!open) close();
  }, [open, close]);
  return (
    <PageFrame isWide>
      {open && <OldBoard key={open.id} browser={browser} project={open} isShown={isTop} onExitFull={close} />}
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

const BoardPlan = observer(function BoardPlan({ browser, project }: ContentProps) {
  const [view] = useState(() => new PlanView(true));
  const [selected, select] = useState<string>();
  const { type, picture: kept, showsNames } = project.plan!;
  const [attempt, setAttempt] = useState(0);
  const [failed, setFailed] = useState<string>();
  const source = type === onPicture && kept.src ? `${pictureAddress(kept.src)}#${attempt}` : undefined;
  const picture = usePicture(source, () => setFailed(source));
  // The plan waits for its picture, which determines its proportions.
  if (source && !picture && failed !== source) return <Waiting project={project} />;

  const size = picture?.size ?? gridSize;
  const inPlan = ({ x, y }: OldPlace): OldPlace => ({ x: (x * size.width) / 100, y: (y * size.height) / 100 });
  const inPercent = ({ x, y }: OldPlace): OldPlace => ({ x: (100 * x) / size.width, y: (100 * y) / size.height });
  const sizeIn = ({ width, height }: Size, turn: (place: OldPlace) => OldPlace): Size => {
    const { x, y } = turn({ x: width, y: height });
    return { width: x, height: y };
  };

  const objects = project.objects.flatMap(({ holder, ...item }) => (holder ? [{ ...item, holder }] : []));
  const keyOf = (kind: 'object' | 'project', id: number) => `${kind}.${id}`;
  const object = objects.find(({ id }) => keyOf('object', id) === selected);
  const other = project.projects.find(({ id }) => keyOf('project', id) === selected);
  const items: PlanItem[] = [
    ...project.projects.map((item) => ({
      key: keyOf('project', item.id),
      ...inPlan(item),
      size: sizeIn(item, inPlan),
      view: <ProjectTile name={item.name} isSelected={item === other} id={`project.element.project.${item.id}`} />,
    })),
    ...objects.map((item) => ({
      key: keyOf('object', item.id),
      ...inPlan(item),
      // In the old cabinet an icon stands above its place.
      rise: markHeight,
      view: <ObjectTile holder={item.holder} showsName={showsNames} isSelected={item === object} />,
    })),
  ];
  const move = (place: OldPlace) => {
    if (object) project.moveObject(object.id, inPercent(place));
    if (other) project.moveProject(other.id, inPercent(place));
  };
  return (
    <>
      <Plan
        view={view}
        size={size}
        picture={picture?.address}
        items={items}
        selected={object || other ? selected : undefined}
        onSelect={select}
        onMove={(_key, place) => move(place)}
        onResize={(_key, news) => other && project.moveProject(other.id, sizeIn(news, inPercent))}
        card={
          object ? (
            <ObjectCard holder={object.holder} onRemove={() => project.removeObject(object.id)} />
          ) : (
            other && (
              <ProjectCard
                name={other.name}
                onOpen={() => browser.show(other)}
                onRemove={() => project.removeProject(other.id)}
              />
            )
          )
        }
      />
      <ZoomButtons view={view} />
      {source && failed === source && (
        <div className={styles.note}>
          <ErrorBox text={translate('project.noPicture')} onRetry={() => setAttempt(attempt + 1)} />
        </div>
      )}
    </>
  );
});
