import { observer } from 'mobx-react-lite';
import { objectStatusText } from '../../core/catalog/binding/status';
import type { ProjectTile } from '../../core/projects/projectBoard';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { elementIcon, elementName } from './element';
import type { OpenProject } from './openProject';
import { visitElement } from './visitElement';

/** Lists the elements of a project whose map can't be shown. */
export const ElementList = observer(function ElementList({ project }: { project: OpenProject }) {
  return (
    <Section look="card">
      {project.board.tiles.map((tile) => (
        <ElementRow key={tile.id} project={project} tile={tile} />
      ))}
    </Section>
  );
});

const ElementRow = observer(function ElementRow({ project, tile }: { project: OpenProject; tile: ProjectTile }) {
  const navigator = useNavigator();
  return (
    <Row
      leading={elementIcon(tile)}
      title={elementName(tile)}
      value={tile.object && objectStatusText(tile.object)}
      onPress={() => void visitElement(navigator, project, tile)}
      id={`project.element.${tile.id}`}
    />
  );
});
