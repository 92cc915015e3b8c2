import { observer } from 'mobx-react-lite';
import { PageFrame } from '../../ui/navigation/PageFrame';

interface ObjectPageProps {
  id: number;
  kind?: 1 | 2;
  tab?: string;
}

export default observer(function ObjectPage({ id }: ObjectPageProps) {
  return <PageFrame>{id}</PageFrame>;
});
