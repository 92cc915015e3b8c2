import { observer } from 'mobx-react-lite';
import { translate } from '../core/texts/translate';
import { Button } from '../ui/basics/Button';
import { useNavigator } from '../ui/navigation/page';
import { showSearch } from './showSearch';

/** Opens the search over the whole account. */
export default observer(function SearchButton({ id }: { id: string }) {
  const navigator = useNavigator();
  const label = translate('accountSearch.title');
  return <Button kind="round" icon="search" label={label} onPress={() => showSearch(navigator)} id={id} />;
});
