import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { translate } from '../../../core/texts/translate';
import { PageEnd } from '../../../ui/lists/PageEnd';
import { PullToRefresh } from '../../../ui/lists/PullToRefresh';
import { SwipeRow } from '../../../ui/lists/SwipeRow';
import { useRefresh } from '../../../ui/lists/useRefresh';
import { lazy } from '../../../ui/navigation/lazy';
import { useDoubleTapGuard } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { EmptyState } from '../../../ui/states/EmptyState';
import { Skeleton } from '../../../ui/states/Skeleton';
import { OldBoard } from './OldBoard';
import { removeProject } from './removeProject';

const ProjectSettingsPage = lazy(() => import('./ProjectSettingsPage'));

interface OldProjectsProps {
  browser: ProjectBrowser;
  /** Whether the tab is visible. Only then is the cloud asked. */
  isShown: boolean;
}

/** The projects of the old cabinet: the list, or the open project. */
export default observer(function OldProjects({ browser, isShown }: OldProjectsProps) {
  const { openProject } = browser;
  useDoubleTapGuard(openProject);
  if (openProject) return <OldBoard key={openProject.id} browser={browser} project={openProject} isShown={isShown} />;
  return <ProjectList browser={browser} isShown={isShown} />;
});

const ProjectList = observer(function ProjectList({ browser, isShown }: OldProjectsProps) {
  const { list } = browser;
  const refresh = useRefresh(list);
  useEffect(() => {
    if (isShown) void list.refresh();
  }, [list, isShown]);
  return (
    <PullToRefresh onRefresh={refresh}>
      <Projects browser={browser} />
    </PullToRefresh>
  );
});

const Projects = observer(function Projects({ browser }: { browser: ProjectBrowser }) {
  const services = useServices();
  const { navigator } = services;
  const { list } = browser;
  const { items, isLoaded, failure } = list;
  const pageEnd = <PageEnd list={list} retryId="projects.retry" />;
  if (failure && !items.length) return pageEnd;
  if (!isLoaded) return <Skeleton kind="list" />;
  if (!items.length) {
    const create = async () => {
      const project = await navigator.push(ProjectSettingsPage, { browser });
      if (project) browser.add(project);
    };
    const action = {
      label: translate('Add project'),
      onPress: () => void create(),
      id: 'projects.addFirst',
    };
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
      <Section look="card">
        {items.map((project) => (
          <SwipeRow
            key={project.id}
            actions={[
              {
                label: translate('Remove'),
                icon: 'qelvo-icon-trash-can',
                isDestructive: true,
                onPress: () => void removeProject(services, browser, project),
                id: `projects.row.${project.id}.delete`,
              },
            ]}
          >
            <Row
              leading="qci-projects"
              title={project.name}
              onPress={() => browser.show(project)}
              id={`projects.row.${project.id}`}
            />
          </SwipeRow>
        ))}
      </Section>
      {pageEnd}
    </>
  );
});
