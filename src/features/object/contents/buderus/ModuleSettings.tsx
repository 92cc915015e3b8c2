import { observer } from 'mobx-react-lite';
import { RowGroups } from '../../../../controls/RowGroups';
import { settingsGroups } from '../../../../core/catalog/binding/buderus/settings';
import type { CloudObject } from '../../../../core/objects/cloudObject';

/** The settings of a Buderus module, which can be changed only on its own controller. */
export const ModuleSettings = observer(function ModuleSettings({ object }: { object: CloudObject }) {
  return <RowGroups groups={settingsGroups(object)} />;
});
