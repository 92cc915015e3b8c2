import { observer } from 'mobx-react-lite';
import { PickList } from '../../../controls/picker/PickList';
import { OldProjectList } from '../../../core/lists/old/oldLists';
import { type NamedRecord, RecordList } from '../../../core/lists/tables';
import { translate } from '../../../core/texts/translate';
import { useApp, useHub } from '../../../ui/appContext';
import { TitleBar } from '../../../ui/frames/TitleBar';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { useHolder } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';

interface ProjectQuestion {
  /** The ids of projects to leave out. */
  excludedIds?: number[];
}

/** Lets the user choose one of their projects. */
export function pickProject(navigator: AppNavigator, question: ProjectQuestion): Promise<NamedRecord | undefined> {
  return navigator.push(ProjectPicker, question);
}

type PickerProps = ProjectQuestion & { close: (project?: NamedRecord) => void };

const ProjectPicker = observer(function ProjectPicker({ excludedIds = [], close }: PickerProps) {
  const { access, oldCabinet } = useApp();
  const { lists } = useHub();
  const list = useHolder(() =>
    access.cabinet === 'old' ? new OldProjectList(oldCabinet) : new RecordList(lists.feeds, 'projects'),
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Select project')} />}>
      <PickList
        list={list}
        onRetry={() => list.retry()}
        isOffered={({ id }) => !excludedIds.includes(id)}
        textOf={({ name }) => name}
        emptyText={translate('No suitable project')}
      >
        {(found) => (
          <Section look="card">
            {found.map((project) => (
              <Row key={project.id} title={project.name} onPress={() => close(project)} id={`project.${project.id}`} />
            ))}
          </Section>
        )}
      </PickList>
    </PageFrame>
  );
});
