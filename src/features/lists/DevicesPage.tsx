import { ListPage } from './ListPage';
import type { Address } from './listState';

export default function DevicesPage({ query }: { query: Address }) {
  return <ListPage kind="devices" query={query} />;
}
