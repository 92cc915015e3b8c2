import { observer } from 'mobx-react-lite';
import { useId } from 'react';
import { useMigration } from '../../controls/migration/useMigration';
import { DoubtFailure } from '../../core/api/errors';
import { failureText } from '../../core/api/errorTexts';
import { type NamedRecord, ProjectList } from '../../core/lists/tables';
import { commandFailureText } from '../../core/objects/commandResults';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { CheckBox } from '../../ui/basics/CheckBox';
import { confirm } from '../../ui/frames/confirm';
import { LargeTitle } from '../../ui/frames/LargeTitle';
import { PageEnd } from '../../ui/lists/PageEnd';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { Selection } from '../../ui/lists/selection';
import { SelectionBar } from '../../ui/lists/SelectionBar';
import { useRefresh } from '../../ui/lists/useRefresh';
import { BackButton } from '../../ui/navigation/BackButton';
import { lazy } from '../../ui/navigation/lazy';
import { useDoubleTapGuard, useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { RowFrame } from '../../ui/rows/RowFrame';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { Skeleton } from '../../ui/states/Skeleton';
import { editProject } from './editProject';
import styles from './projects.module.css';

const ProjectPage = lazy(() => import('./ProjectPage'));
const MigrationChips = lazy(
  () => import('../../controls/migration/MigrationChips'),
  () => null,
);

type Projects = ReturnType<typeof useProjects>;

function useProjects() {
  const services = useServices();
  const { hub, navigator } = services;
  const list = useHolder(() => new ProjectList(hub.lists.feeds, hub.lists.services.newCabinet));
  const selection = useHolder(() => new Selection(() => list.items));
  const openProject = async (id: number, title?: string) => {
    const reload = () => void list.reload();
    await navigator.push(ProjectPage, { id, onEdited: reload }, { title });
    // The project may have been renamed.
    reload();
  };
  return {
    list,
    selection,
    openProject,
    async create() {
      // After a failure too: the cloud may have created the project all the same.
      const id = await editProject(services, undefined, () => void list.reload());
      if (id !== undefined) await openProject(id);
    },
    toggle(project: NamedRecord) {
      if (!selection.isOn) selection.begin();
      selection.toggle(project);
    },
    copy() {
      const copyFirst = ([project]: readonly NamedRecord[]) => list.copy(project!.id);
      void selection.run(copyFirst, (failure) =>
        failure instanceof DoubtFailure ? failureText(failure) : catalogText('controllers.projects.cloneFail'),
      );
    },
    delete() {
      const confirmDeletion = async (selectedProjects: readonly NamedRecord[]) => {
        const ids = new Set(selectedProjects.map(({ id }) => id));
        const listedProjects = list.items.filter(({ id }) => ids.has(id));
        const isDone = await confirm(navigator, {
          caption: translate('Projects'),
          title: catalogText('controllers.projects.deleteProjectTitle'),
          message: [
            catalogText('controllers.projects.deleteProjectsConfirm'),
            listedProjects.map(({ name }) => name).join('\n'),
          ].join('\n\n'),
          confirmText: catalogText('global.delete'),
          isDestructive: true,
          id: 'projects.list.delete',
          run: () => list.delete([...ids]),
          errorText: commandFailureText,
        });
        return isDone ? [] : selectedProjects;
      };
      void selection.run(confirmDeletion, () => catalogText('controllers.projects.deleteFail'));
    },
  };
}

export default observer(function ProjectsPage() {
  const projects = useProjects();
  const { list, create } = projects;
  const refresh = useRefresh(list);
  const migration = useMigration('projects', () => void list.reload());
  const title = translate('Projects');
  return (
    <PageFrame>
      <PullToRefresh onRefresh={refresh}>
        <LargeTitle
          title={title}
          leading={<BackButton />}
          trailing={
            <>
              {migration && <MigrationChips migration={migration} id="projects" />}
              <Button
                kind="round"
                icon="plus"
                label={catalogText('controllers.projects.createProject')}
                onPress={() => void create()}
                id="projects.add"
              />
            </>
          }
        >
          <OfflineNote isShown={list.isLost} />
        </LargeTitle>
        <Content projects={projects} />
        <Tools projects={projects} />
      </PullToRefresh>
    </PageFrame>
  );
});

/** The actions for the selected projects. */
const Tools = observer(function Tools({ projects }: { projects: Projects }) {
  const { selection } = projects;
  const isShown = selection.items.length > 0;
  useDoubleTapGuard(isShown);
  if (!isShown) return null;
  // Below the list, so that no row moves away from under the finger.
  return (
    <div className={styles.tools}>
      <SelectionBar
        selection={selection}
        actions={[
          {
            id: 'projects.list.clone',
            label: catalogText('controllers.projects.cloneProject'),
            icon: 'qci-widgets',
            isDisabled: selection.items.length !== 1,
            onPress: () => projects.copy(),
          },
          {
            id: 'projects.list.delete',
            label: catalogText('global.delete'),
            icon: 'qelvo-icon-trash-can',
            onPress: () => projects.delete(),
          },
        ]}
      />
    </div>
  );
});

const Content = observer(function Content({ projects }: { projects: Projects }) {
  const { list, create } = projects;
  const { items, isLoaded, isLoading, failure } = list;
  const pageEnd = <PageEnd list={list} retryId="projects.retry" />;
  if (failure && !items.length) return pageEnd;
  if (!isLoaded) return <Skeleton kind="list" />;
  if (!items.length) {
    const label = catalogText('controllers.projects.createProject');
    const action = { label, onPress: () => void create(), id: 'projects.addFirst' };
    return (
      <EmptyState
        icon="qci-projects"
        title={translate('no_projects')}
        hint={translate('no_projects_hint')}
        action={action}
      />
    );
  }
  return (
    <>
      <ProgressLine isBusy={isLoading} />
      <Section look="card">
        {items.map((project) => (
          <ProjectRow key={project.id} project={project} projects={projects} />
        ))}
      </Section>
      {pageEnd}
    </>
  );
});

const ProjectRow = observer(function ProjectRow({ project, projects }: { project: NamedRecord; projects: Projects }) {
  const { selection, toggle, openProject } = projects;
  const titleId = useId();
  const { id, name } = project;
  return (
    <RowFrame
      titleId={titleId}
      title={name}
      leading={
        <div className={styles.check}>
          <CheckBox
            labelledBy={titleId}
            isChecked={selection.has(project)}
            isDisabled={selection.isBusy}
            onChange={() => toggle(project)}
            id={`projects.row.${id}.check`}
          />
        </div>
      }
      hasChevron
      onPress={() => void openProject(id, name)}
      id={`projects.row.${id}`}
    />
  );
});
