import type { ItemHandler } from '../../../controls/settingsForm/form';
import { catalogLabel } from '../../../core/catalog/catalogVersions';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const SchemaVersionPage = lazy(() => import('../../schema/SchemaVersionPage'));

export default ({ app: { catalogs }, navigator }: Services): ItemHandler => ({
  value: () => catalogLabel(catalogs.current),
  trailing: () =>
    catalogs.hasPendingChange && (
      <Button
        kind="pill"
        label={translate('Update')}
        onPress={() => void navigator.push(SchemaVersionPage, { checksAtOnce: true })}
        id="settings.schema-version.update"
      />
    ),
  onPress: () => void navigator.push(SchemaVersionPage, {}),
});
