import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { PickList } from '../../controls/picker/PickList';
import { askForObjects } from '../../controls/picker/pickObject';
import type { ListKind } from '../../core/lists/objectLists';
import { type NamedRecord, RecordList } from '../../core/lists/tables';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { Place, ProjectBoard } from '../../core/projects/projectBoard';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { ActionList } from '../../ui/choices/ActionList';
import { decide } from '../../ui/decide/decide';
import { WideStep } from '../../ui/decide/DecisionPage';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useTaskRunner } from '../../ui/useTaskRunner';
import { Additions } from './additions';
import styles from './projects.module.css';

/** Lets the user add devices, programmes or another project to a plan or a map. */
export async function addElements(
  navigator: AppNavigator,
  board: ProjectBoard,
  placeOf: (index: number, count: number) => Place,
): Promise<void> {
  const additions = new Additions(board, placeOf);
  await decide(navigator, async (ask) => {
    additions.begin();
    const kind = await ask<ListKind | 'projects'>({
      title: catalogText('controllers.project.addElement'),
      content: ({ answer }) => <KindList onChoose={answer} />,
    });
    if (kind === 'projects')
      return ask<true>({
        title: catalogText('controllers.project.selectNested'),
        isTall: true,
        content: (step) => (
          <WideStep>
            <OtherProjects excludedId={board.id} additions={additions} onAdded={() => step.answer(true)} />
          </WideStep>
        ),
      });
    const save = (objects: CloudObject[]) =>
      additions.add(objects.map(({ id, name }) => ({ name: name ?? '', object_id: id })));
    await askForObjects(ask, { kind, isMultiple: true, save });
    return true;
  });
  additions.close();
}

function KindList({ onChoose }: { onChoose: (kind: ListKind | 'projects') => void }) {
  const kindItem = (value: ListKind | 'projects', text: string, icon: string) => ({
    id: `projects.add.${value === 'projects' ? 'nested' : value}`,
    label: catalogText(`controllers.project.${text}`),
    icon,
    hasChevron: true,
    onPress: () => onChoose(value),
  });
  return (
    <ActionList
      items={[
        kindItem('devices', 'addDevices', 'qci-equipment'),
        kindItem('programs', 'addPrograms', 'qci-programs'),
        kindItem('projects', 'addNestedProject', 'qci-projects'),
      ]}
    />
  );
}

interface OtherProjectsProps {
  excludedId: number;
  additions: Additions;
  onAdded: () => void;
}

const OtherProjects = observer(function OtherProjects({ excludedId, additions, onAdded }: OtherProjectsProps) {
  const { lists } = useHub();
  const list = useHolder(() => new RecordList(lists.feeds, 'projects'));
  const [triedId, setTriedId] = useState<number>();
  const { isBusy, error, run } = useTaskRunner(() => catalogText('controllers.project.addElementFail'));
  const add = async ({ id, name }: NamedRecord) => {
    if (isBusy) return;
    setTriedId(id);
    await run(() => additions.add([{ name, project_id: id }]), onAdded);
  };
  return (
    <PickList
      list={list}
      onRetry={() => list.refresh()}
      isOffered={({ id }) => id !== excludedId}
      textOf={({ name }) => name}
      emptyText={translate('No suitable project')}
    >
      {(found) => (
        <Section look="card">
          {found.map((project) => (
            <Row
              key={project.id}
              title={project.name}
              description={
                error &&
                project.id === triedId && (
                  <span className={styles.error} role="alert">
                    {error}
                  </span>
                )
              }
              onPress={() => add(project)}
              hidesChevron
              id={`project.${project.id}`}
            />
          ))}
        </Section>
      )}
    </PickList>
  );
});
