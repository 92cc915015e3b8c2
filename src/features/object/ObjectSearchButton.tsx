import { observer } from 'mobx-react-lite';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { lazy } from '../../ui/navigation/lazy';
import { useNavigator } from '../../ui/navigation/page';

const ObjectSearchPage = lazy(() => import('./search/ObjectSearchPage'));

export const ObjectSearchButton = observer(function ObjectSearchButton({ object }: { object: CloudObject }) {
  const navigator = useNavigator();
  const open = () => void navigator.push(ObjectSearchPage, { object });
  return (
    <Button kind="round" icon="search" label={translate('objectSearch.title')} onPress={open} id="object.search" />
  );
});
