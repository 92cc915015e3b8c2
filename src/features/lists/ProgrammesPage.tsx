import { ListPage } from './ListPage';
import type { Address } from './listState';

export default function ProgrammesPage({ query }: { query: Address }) {
  return <ListPage kind="programs" query={query} />;
}
