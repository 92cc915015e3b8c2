import { OldListPage } from './OldListPage';

export default function OldProgrammesPage() {
  return <OldListPage kind="programmes" />;
}
