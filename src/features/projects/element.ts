import { catalogIfLoaded } from '../../core/catalog/catalog';
import type { ProjectTile } from '../../core/projects/projectBoard';
import { catalogText } from '../../core/texts/catalogTexts';

export const elementName = ({ name }: ProjectTile): string =>
  name || catalogText('controllers.project.addNestedProject');

export const elementIcon = ({ object, projectId }: ProjectTile): string =>
  projectId === undefined ? ((object && catalogIfLoaded()?.iconOf(object.type)) ?? 'qci-help') : 'qci-projects';
