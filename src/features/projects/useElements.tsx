import type { ReactNode } from 'react';
import { showFailure } from '../../controls/showFailure';
import type { Place, ProjectTile } from '../../core/projects/projectBoard';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { showAlert } from '../../ui/dialogs/showAlert';
import { useNavigator } from '../../ui/navigation/page';
import { elementName } from './element';
import { ElementCard } from './ElementCard';
import type { OpenProject } from './openProject';
import { visitElement } from './visitElement';

/** The actions for the elements of a project, on a plan and on a map. */
export function useElements(
  project: OpenProject,
  onOpenOther?: () => void,
): { move: (id: number, place: Place) => void; card: ReactNode } {
  const { notices } = useApp();
  const navigator = useNavigator();
  const { board, selectedTile } = project;
  const reportFailure = (key: string) => (failure: unknown) =>
    showFailure(notices, failure, undefined, () => catalogText(`controllers.project.${key}`));

  const openTile = (tile: ProjectTile) => {
    if (tile.projectId !== undefined) onOpenOther?.();
    void visitElement(navigator, project, tile);
  };
  const removeTile = async (tile: ProjectTile) => {
    const choice = await showAlert(navigator, {
      title: catalogText('controllers.project.deleteElement'),
      text: elementName(tile),
      actions: [
        { id: 'projects.element.delete.cancel', label: translate('Cancel') },
        { id: 'projects.element.delete.confirm', label: catalogText('global.delete'), isDestructive: true },
      ],
    });
    if (choice !== 'projects.element.delete.confirm') return;
    project.select(undefined);
    await board.remove([tile.id]).catch(reportFailure('deleteElementFail'));
  };
  return {
    move: (id, place) => void board.move(id, place, reportFailure('moveElementFail')),
    card: selectedTile && (
      <ElementCard
        tile={selectedTile}
        onOpen={() => openTile(selectedTile)}
        onDelete={() => void removeTile(selectedTile)}
      />
    ),
  };
}
